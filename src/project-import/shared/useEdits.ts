import { useImportInput } from './useImportInput.ts';

/**
 * What somebody changes in a few fields of a record. It counts as unsaved until it is stored and `forgetSent` is called;
 * from then on, and where nothing was changed, the fields follow the record. What was typed since then stays, and
 * `forgetSent` tells whether there is none.
 */
export function useEdits<Fields extends object>(name: string, record: Fields) {
  const [edits, setEdits, forgetSent, forget] = useImportInput<Partial<Fields>>(
    name,
    () => ({}),
    (changed) => Object.entries(changed).some(([field, value]) => value !== record[field as keyof Fields]),
  );

  function edit(change: Partial<Fields>) {
    setEdits((current) => ({ ...current, ...change }));
  }
  return { fields: { ...record, ...edits }, edit, forgetSent, forget };
}
