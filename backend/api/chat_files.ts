// Pictures, videos and voice in private messages: who sends one names its readers in the form itself.
import { execFile } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { mkdtemp, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, extname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { promisify } from 'node:util';
import { FileInfo } from '../../app/model/private_message';
import { Fields, jsonText, Refusal, unixNow, type Api } from '../api';
import { measure, ONLY_FILES } from '../clips/measure';
import { mayWrite } from '../sockets/message';

/**
 * Receives files for private and group messages, keeps them in a temporary folder and serves them
 * again. An upload is first written to disk, then its form fields are checked, the file is
 * measured, and a message describing it is posted. The folder is made once when the routes are set
 * up and removed when the server closes, so files don't outlive the run.
 */
const run = promisify(execFile);
/**
 * In bytes: 209,715,200.
 */
const LARGEST = 200 * 1024 * 1024;
const VOICE = 4;

/** By the kind that the form names: the message's type, and what the file may be. */
const kinds: Record<number, { type: number; extensions: RegExp }> = {
  1: { type: 2, extensions: /^\.(jpe?g|png|webp|gif)$/ },
  2: { type: 3, extensions: /^\.(mp4|mov|webm|m4v|3gp)$/ },
  3: { type: 4, extensions: /^\.mp3$/ },
};

export async function chatFileRoutes(api: Api) {
  const { server, world, messages, switches } = api;
  const folder = await mkdtemp(join(tmpdir(), 'chat-'));
  server.addHook('onClose', () => rm(folder, { recursive: true, force: true }));

  // The digest in `auth` and the userId must belong to the same member.
  const sender = (fields: Fields) => {
    const member = world.members.byDigest(fields.text('auth', ''));
    if (!member || member.frozen || member.id !== fields.text('userId')) throw new Refusal('请先登录', 401);
    return member;
  };

  api.post('chat/upload', async (call) => {
    // The form names its sender only after the files.
    call.member();
    const values: Record<string, unknown> = {};
    let name = '';
    // The fields follow the files.
    for await (const part of call.request.parts({ limits: { fileSize: LARGEST, files: 2 } })) {
      // File parts other than uFile are drained with resume(), because the loop can't go on to the
      // next part while a stream is left unread.
      if (part.type === 'field') values[part.fieldname] = part.value;
      else if (part.fieldname === 'uFile') {
        // Only the extension survives from the sender's file name, in lower case, since the
        // patterns in `kinds` know no capitals.
        name = `${randomUUID().replaceAll('-', '')}${extname(part.filename).toLowerCase()}`;
        await pipeline(part.file, createWriteStream(join(folder, name)));
        // Whether the limit cut the file short is known only once the stream has ended, so this
        // has to follow the pipeline.
        if (part.file.truncated) throw new Refusal('文件大小超出上限！');
      } else part.file.resume();
    }
    const fields = new Fields(values);
    const member = sender(fields);
    const kind = kinds[fields.int('type')];
    // With no uFile part the name is still empty and has no extension, so that is refused here
    // too.
    if (!kind?.extensions.test(extname(name))) throw new Refusal('文件格式不正确');
    const to = messages.target(member, fields, 'toUserId');
    if ('group' in to && !mayWrite(member, to.group)) throw new Refusal('您已被禁言');
    const info = FileInfo.toJson(await describe(name, kind.type));
    messages.post(member, to, kind.type, jsonText(info), fields.int('time', unixNow()));
    return jsonText(info);
  });

  /** Pictures and covers are fetched like any other picture, videos and voice by name. */
  async function describe(name: string, type: number) {
    const file = join(folder, name);
    const { size } = await stat(file);
    const { width, height, seconds } = await measure(file);
    // Voice length is in whole seconds, rounded up: 3.2 becomes 4.
    const info = FileInfo.create({ size, width, height, length: type === VOICE ? Math.ceil(seconds) : 0 });
    if (type === 2) return { ...info, url: `chat/picture/${name}` };
    if (type === VOICE) return { ...info, url: `voice/${name}` };
    const cover = `${name}.jpg`;
    // One frame becomes the cover, so x.mp4 gets x.mp4.jpg. It is awaited so that the cover exists
    // before the message naming it is posted.
    await run('ffmpeg', [...ONLY_FILES, '-i', file, '-frames:v', '1', join(folder, cover)]);
    return { ...info, url: `video/${name}`, cover: `chat/picture/${cover}` };
  }

  server.get<{ Params: { name: string } }>('/chat/picture/:name', (request, reply) =>
    reply.sendFile(request.params.name, folder),
  );
  // Registered on the server itself and not through Api, so the switches have to be hooked in
  // here.
  server.get('/chat/download', { preHandler: (request) => switches.interfere(request) }, (request, reply) => {
    const fields = new Fields(request.query);
    sender(fields);
    // The urls from describe() carry a prefix that isn't a folder on disk; basename turns
    // voice/x.mp3 into x.mp3.
    return reply.sendFile(basename(fields.text('path')), folder);
  });
}
