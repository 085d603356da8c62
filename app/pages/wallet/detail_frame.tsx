// The page of a single record: its amount on top, and line by line what there is to know.
import type { ReactNode } from 'react';
import { usePageState } from '../../routers/page_context';
import { Loaded } from '../../utils/loaded';
import type { Answer } from '../../http/ask';
import { TitleBar } from '../../widget/bars/title_bar';
import { LoadedView } from '../../widget/lists/loaded_view';

class DetailState<T> {
  readonly record: Loaded<T>;

  constructor(load: () => Promise<Answer<T>>, known?: T) {
    this.record = new Loaded(load);
    if (known) this.record.value = known;
  }

  initState(): void {
    if (this.record.value === null) void this.record.load();
  }
}

interface Props<T> {
  title: string;
  /** The whole record, where the page that opened this one has it; otherwise it is loaded. */
  known?: T;
  load: () => Promise<Answer<T>>;
  children: (record: T) => ReactNode;
}

export function DetailFrame<T>({ title, known, load, children }: Props<T>) {
  const { record } = usePageState(() => new DetailState(load, known));
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={title} />
      <div className="min-h-0 grow overflow-y-auto border-t-8 border-paper px-16 pb-safe">
        <LoadedView of={record}>{children}</LoadedView>
      </div>
    </div>
  );
}
