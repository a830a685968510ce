import { useState } from 'react';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';

/**
 * What somebody changes in the rows of a list. All else follows the records, and what was typed into a row goes with it
 * when the row is gone.
 */
export function useRowEdits<Row extends object>(
  key: string,
  records: readonly Row[],
  nameRow: (row: Row) => string | number,
) {
  const [edits, setEdits] = useState<ReadonlyMap<string | number, Partial<Row>>>(new Map());
  const rows = records.map((row): Row => ({ ...row, ...edits.get(nameRow(row)) }));
  const isEdited = (row: Row, at: number) => {
    const record = records[at];
    return record !== undefined && JSON.stringify(row) !== JSON.stringify(record);
  };
  useDirtyFlag(key, rows.some(isEdited));

  function edit(name: string | number, change: Partial<Row>) {
    setEdits((latest) => new Map(latest).set(name, { ...latest.get(name), ...change }));
  }

  /** What was typed into a row since then stays. */
  function forget(names: readonly (string | number)[]) {
    setEdits(
      (latest) =>
        new Map([...latest].filter(([name, change]) => !names.includes(name) || change !== edits.get(name))),
    );
  }
  return { rows, edit, forget };
}
