import { useImportInput } from './useImportInput.ts';

type RowEdits<Row> = ReadonlyMap<string | number, Partial<Row>>;

/**
 * Holds the user's changes to the rows of a list. All other values follow the records, and changes to a row that no
 * longer exists are ignored.
 */
export function useRowEdits<Row extends object>(
  name: string,
  records: readonly Row[],
  nameRow: (row: Row) => string | number,
) {
  const [edits, setEdits, forgetSent] = useImportInput<RowEdits<Row>>(
    name,
    () => new Map(),
    (changes) =>
      records.some((record) => JSON.stringify(record) !== JSON.stringify(applyTo(record, changes))),
  );
  const rows = records.map((record) => applyTo(record, edits));

  function applyTo(record: Row, changes: RowEdits<Row>): Row {
    return { ...record, ...changes.get(nameRow(record)) };
  }

  function edit(row: string | number, change: Partial<Row>) {
    setEdits((latest) => new Map(latest).set(row, { ...latest.get(row), ...change }));
  }

  /** Changes a row, unless the user has changed it since this render: for answers that take long. */
  function fill(row: string | number, change: Partial<Row>) {
    setEdits((latest) =>
      latest.get(row) === edits.get(row)
        ? new Map(latest).set(row, { ...latest.get(row), ...change })
        : latest,
    );
  }

  /** Discards the changes to the saved rows, except for rows that the user has changed again since. */
  function forget(saved: readonly (string | number)[]) {
    if ([...edits.keys()].every((row) => saved.includes(row)) && forgetSent()) return;
    setEdits(
      (latest) =>
        new Map([...latest].filter(([row, change]) => !saved.includes(row) || change !== edits.get(row))),
    );
  }
  return { rows, edit, fill, forget, forgetSent };
}
