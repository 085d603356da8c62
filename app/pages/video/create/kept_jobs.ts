// Keeps unfinished videos on this phone, so that they outlive the app.
import { files } from '../../../platform/files';
import { Queue } from '../../../utils/queue';
import { Publication, PublishJob } from './publish_job';

const FOLDER = '/publishing/';
/** Written last, and read first: without it there is nothing to go on with. */
const TOLD = 'told';

const pathOf = (id: string, part: string) => `${FOLDER}${id}/${part}`;

/** One after the other, lest something is written after its removal. */
const work = new Queue();

function inTurn(act: () => Promise<unknown>): void {
  // A phone without room for it, or a private window: the job goes on as long as the app does.
  work.add(act).catch(() => {});
}

export const keptJobs = {
  keep(job: PublishJob): void {
    inTurn(async () => {
      for (const [part, file] of Object.entries(job.files))
        if (file) await files.write(pathOf(job.id, part), file);
      await files.write(pathOf(job.id, TOLD), readable(job));
    });
  },

  /** After a step; the files stay as they are. */
  keepTold(job: PublishJob): void {
    inTurn(() => files.write(pathOf(job.id, TOLD), readable(job)));
  },

  forget({ id }: PublishJob): void {
    inTurn(async () => {
      for (const path of await files.list(`${FOLDER}${id}/`)) await files.remove(path);
    });
  },

  async readAll(): Promise<PublishJob[]> {
    const paths = await work.add(() => files.list(FOLDER));
    const ids = paths.filter((path) => path.endsWith(`/${TOLD}`)).map((path) => path.split('/')[2] ?? '');
    const jobs = await Promise.all(ids.map((id) => read(id).catch(() => null)));
    return jobs.filter((job) => job !== null);
  },
};

const readable = ({ told }: PublishJob) => new Blob([JSON.stringify(Publication.toJson(told))]);

async function read(id: string): Promise<PublishJob> {
  const [told, clip, cover] = await Promise.all(
    [TOLD, 'clip', 'cover'].map((part) => files.read(pathOf(id, part))),
  );
  const publication = Publication.fromJson(JSON.parse((await told?.text()) ?? ''));
  return new PublishJob(id, publication, { clip, cover });
}
