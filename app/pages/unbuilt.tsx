// The screens that are still to be built, each bare under its final name. Whoever builds one takes its
// line away here and names the new file in routers/pages.ts.
import { usePage } from '../routers/page_context';
import { pageStack } from '../routers/page_stack';
import { TitleBar } from '../widget/bars/title_bar';

function bare(title: string) {
  return function BarePage() {
    const isTab = pageStack.entries[0] === usePage();
    return (
      <div className="flex h-full flex-col bg-white">
        {isTab ? (
          <h1 className="mt-(--safe-top) py-10 text-center text-18 font-semibold">{title}</h1>
        ) : (
          <TitleBar title={title} />
        )}
        <p className="flex grow items-center justify-center text-14 text-mist">敬请期待</p>
      </div>
    );
  };
}

export const AnchorInfoEditPage = bare('主播中心');
export const ApplyPlayPage = bare('我要开播');
