import type { ReactNode } from 'react';
import { useInfiniteScroll } from '../../core/ui/useInfiniteScroll.ts';

interface Props<Row> {
  readonly rows: readonly Row[];
  readonly children: (row: Row) => ReactNode;
}

/** A long list that renders more rows as the user scrolls. */
export function InfiniteScrollRows<Row>({ rows, children: draw }: Props<Row>) {
  const [count, watchEnd] = useInfiniteScroll('');
  return (
    <>
      <ul className="rows long-list">{rows.slice(0, count).map(draw)}</ul>
      {count < rows.length && <div ref={watchEnd} />}
    </>
  );
}
