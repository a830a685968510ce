import { useState } from 'react';

/**
 * The ids that belong to a list, and those that did since it opened or became another one: by its filter, by the object it
 * is about. What is changed in a list stays where it is: lines that moved up under the thumb would get the next tap.
 */
export function useRetainedIds(belonging: readonly string[], list = ''): ReadonlySet<string> {
  const [retained, setRetained] = useState({ list, ids: new Set(belonging) });
  const current = retained.list === list ? retained : { list, ids: new Set(belonging) };
  const added = belonging.filter((id) => !current.ids.has(id));
  const next = added.length > 0 ? { list, ids: new Set([...current.ids, ...added]) } : current;
  if (next !== retained) setRetained(next);
  return next.ids;
}
