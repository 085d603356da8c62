import { useEffect, useState } from 'react';
import { PagedList } from '../../utils/paged_list';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { LoadingWidget } from '../../widget/lists/loading_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import type { Exhibit } from '../exhibit';

interface Row {
  id: number;
}

/** Fails at every third request when asked to. */
function makeList({
  total,
  pageSize = 20,
  fails = false,
}: {
  total: number;
  pageSize?: number;
  fails?: boolean;
}) {
  let requests = 0;
  return new PagedList<Row>({
    id: (row) => row.id,
    pageSize,
    async load(page) {
      await new Promise((resolve) => setTimeout(resolve, 600));
      if (fails && ++requests % 3 !== 0) return { ok: false, message: '网络连接超时' };
      const first = (page - 1) * pageSize;
      const length = Math.max(0, Math.min(pageSize, total - first));
      return { ok: true, value: Array.from({ length }, (_, index) => ({ id: first + index + 1 })) };
    },
  });
}

function List({ columns, ...options }: Parameters<typeof makeList>[0] & { columns?: number }) {
  const [list] = useState(() => makeList(options));
  const [times, setTimes] = useState(0);
  useEffect(() => void list.refresh(), [list]);
  return (
    <div className="h-360 border-y border-line bg-white">
      <RefreshList
        list={list}
        columns={columns}
        lineClassName={columns ? 'gap-8 px-12 pb-8' : undefined}
        header={<p className="p-12 text-12 text-mist">Refreshed {times} times. This scrolls along.</p>}
        onRefresh={async () => {
          await list.refresh();
          setTimes((before) => before + 1);
        }}
      >
        {(row) =>
          columns ? (
            <div className="flex h-100 items-center justify-center rounded-4 bg-paper text-20">{row.id}</div>
          ) : (
            <div className="border-b-[0.5px] border-line px-16 py-14">Row {row.id}</div>
          )
        }
      </RefreshList>
    </div>
  );
}

export default {
  title: 'Refresh list, empty, loading',
  states: {
    '10,000 rows': () => <List total={10_000} pageSize={10_000} />,
    '100 rows': () => <List total={100} pageSize={100} />,
    'Pages of 20': () => <List total={55} />,
    'Two columns': () => <List total={60} columns={2} />,
    'Nothing there': () => <List total={0} />,
    'Fails two times of three': () => <List total={100} fails />,
    Empty: () => <EmptyWidget />,
    Loading: () => <LoadingWidget />,
  },
} satisfies Exhibit;
