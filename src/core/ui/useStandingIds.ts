import { useState } from 'react';

/**
 * The ids that belong to a list, and those that did since it opened or became another one: by its filter, by the object it
 * is about. What is changed in a list stays where it is: lines that moved up under the thumb would get the next tap.
 */
export function useStandingIds(belonging: readonly string[], list = ''): ReadonlySet<string> {
  const [standing, setStanding] = useState({ list, ids: new Set(belonging) });
  const current = standing.list === list ? standing : { list, ids: new Set(belonging) };
  const added = belonging.filter((id) => !current.ids.has(id));
  const next = added.length > 0 ? { list, ids: new Set([...current.ids, ...added]) } : current;
  if (next !== standing) setStanding(next);
  return next.ids;
}
