import type { ReactNode } from 'react';
import { useGrowingList } from '../../core/ui/useGrowingList.ts';

interface Props<Row> {
  readonly rows: readonly Row[];
  readonly children: (row: Row) => ReactNode;
}

/** Hundreds of lines, drawn as one scrolls. */
export function GrowingRows<Row>({ rows, children: draw }: Props<Row>) {
  const [count, watchEnd] = useGrowingList('');
  return (
    <>
      <ul className="rows long-list">{rows.slice(0, count).map(draw)}</ul>
      {count < rows.length && <div ref={watchEnd} />}
    </>
  );
}
