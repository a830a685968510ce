import { useEffect, useRef } from 'react';
import { useImportInput } from './useImportInput.ts';

/**
 * What somebody changes in a few fields of a record. It counts as unsaved until `save` hears that it is; from then on, and
 * where nothing was changed, the fields follow the record.
 */
export function useEdits<Fields extends object>(name: string, record: Fields) {
  const [edits, setEdits, forget] = useImportInput<Partial<Fields>>(
    name,
    () => ({}),
    (changed) => Object.entries(changed).some(([field, value]) => value !== record[field as keyof Fields]),
  );
  const fields = { ...record, ...edits };
  const latest = useRef(edits);
  useEffect(() => {
    latest.current = edits;
  });

  function edit(change: Partial<Fields>) {
    setEdits((current) => ({ ...current, ...change }));
  }

  /** `onSaved` tells whether that is all by now: what was typed since then isn't saved yet. */
  function save(send: (fields: Fields, onSaved: () => boolean) => void) {
    send(fields, () => {
      const isAll = latest.current === edits;
      if (isAll) setEdits({});
      return isAll;
    });
  }
  return { fields, edit, save, forget };
}
