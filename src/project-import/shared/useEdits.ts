import { useImportInput } from './useImportInput.ts';

/**
 * Holds the user's changes to a few fields of a record. All other fields follow the record. Once the changes are
 * stored, `forgetSent` discards them and returns true, unless the user has typed since.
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
