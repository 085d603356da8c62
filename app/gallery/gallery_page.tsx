// The list of shared parts, and the page of one.
import { CustomRoute, pageStack } from '../routers/page_stack';
import { TitleBar } from '../widget/bars/title_bar';
import type { Exhibit } from './exhibit';

const files = import.meta.glob<{ default: Exhibit }>('./entries/*.tsx', { eager: true });
export const exhibits = Object.entries(files).map(([path, { default: exhibit }]) => ({
  name: path.replace(/^.*\/|\.tsx$/g, ''),
  ...exhibit,
}));

export function GalleryPage() {
  return (
    <div className="h-full overflow-y-auto bg-paper pt-safe">
      <h1 className="px-16 pt-24 pb-12 text-24 font-semibold">Shared parts</h1>
      {exhibits.map((exhibit) => (
        <button
          key={exhibit.name}
          className="flex h-50 w-full items-center justify-between border-b-[0.5px] border-line bg-white px-16 text-16"
          onClick={() => pageStack.push(CustomRoute(ExhibitPage, exhibit))}
        >
          {exhibit.title}
          <span className="text-12 text-mist">{Object.keys(exhibit.states).length}</span>
        </button>
      ))}
    </div>
  );
}

export function ExhibitPage({ title, states }: Exhibit) {
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={title} />
      <div className="grow overflow-y-auto bg-paper">
        {Object.entries(states).map(([name, State]) => (
          <section key={name} className="border-b border-line pb-16">
            <h2 className="px-16 pt-16 pb-8 text-12 text-mist">{name}</h2>
            <State />
          </section>
        ))}
      </div>
    </div>
  );
}
