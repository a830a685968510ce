import { useState } from 'react';

/**
 * Returns the ids of a list, including those that have dropped out since the list was opened or `list` changed (its
 * filter or its object). So a changed row stays in place: if others moved up, the next tap would hit the wrong one.
 */
export function useRetainedIds(belonging: readonly string[], list = ''): ReadonlySet<string> {
  const [retained, setRetained] = useState({ list, ids: new Set(belonging) });
  const current = retained.list === list ? retained : { list, ids: new Set(belonging) };
  const added = belonging.filter((id) => !current.ids.has(id));
  const next = added.length > 0 ? { list, ids: new Set([...current.ids, ...added]) } : current;
  if (next !== retained) setRetained(next);
  return next.ids;
}
