/**
 * The entries that a list has got at its end since it was `former`; none when anything else has changed, too. What was
 * worked out for the former list can then be continued instead of being begun anew.
 */
export function addedTo<Entry>(
  former: readonly Entry[],
  current: readonly Entry[],
): readonly Entry[] | undefined {
  if (current.length < former.length) return undefined;
  for (let position = 0; position < former.length; position += 1) {
    if (former[position] !== current[position]) return undefined;
  }
  return current.slice(former.length);
}
