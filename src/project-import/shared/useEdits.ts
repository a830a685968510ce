import { useState } from 'react';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';

/**
 * What somebody changes in a few fields of a record. It counts as unsaved until `save` ends well; from then on, and where
 * nothing was changed, the fields follow the record.
 */
export function useEdits<Fields extends object>(key: string, record: Fields) {
  const [edits, setEdits] = useState<Partial<Fields>>({});
  const fields = { ...record, ...edits };
  useDirtyFlag(
    key,
    Object.entries(edits).some(([name, value]) => value !== record[name as keyof Fields]),
  );

  function edit(change: Partial<Fields>) {
    setEdits((latest) => ({ ...latest, ...change }));
  }

  async function save(send: (fields: Fields) => Promise<boolean>) {
    // What was typed while the answer was under way isn't saved yet.
    if (await send(fields)) setEdits((latest) => (latest === edits ? {} : latest));
  }
  return { fields, edit, save, forget: () => setEdits({}) };
}
