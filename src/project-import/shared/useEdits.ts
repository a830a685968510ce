import { useImportInput } from './useImportInput.ts';

/**
 * What somebody changes in a few fields of a record. It counts as unsaved until `save` ends well; from then on, and where
 * nothing was changed, the fields follow the record.
 */
export function useEdits<Fields extends object>(name: string, record: Fields) {
  const [edits, setEdits, forget] = useImportInput<Partial<Fields>>(
    name,
    () => ({}),
    (changed) => Object.entries(changed).some(([field, value]) => value !== record[field as keyof Fields]),
  );
  const fields = { ...record, ...edits };

  function edit(change: Partial<Fields>) {
    setEdits((latest) => ({ ...latest, ...change }));
  }

  async function save(send: (fields: Fields) => Promise<boolean>) {
    // What was typed while the answer was under way isn't saved yet.
    if (await send(fields)) setEdits((latest) => (latest === edits ? {} : latest));
  }
  return { fields, edit, save, forget };
}
