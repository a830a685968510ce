import { useEffect, useEffectEvent, useState } from 'react';

/**
 * The record that an editor was opened for, as the latest review has it: the named one, else the first. Once it has gone
 * the editor closes; what was typed must not pass to another.
 */
export function useOpenedRecord<Item extends object>(
  records: readonly Item[],
  idOf: (record: Item) => string,
  askedId: string,
  onClose: () => void,
): Item | undefined {
  const find = (id: string | undefined) => records.find((record) => idOf(record) === id);
  const [openedId] = useState(() => {
    const first = find(askedId) ?? records[0];
    return first && idOf(first);
  });
  const record = find(openedId);
  const close = useEffectEvent(onClose);
  const isGone = record === undefined;
  useEffect(() => {
    if (isGone) close();
  }, [isGone]);
  return record;
}
