/**
 * The entries that a list has got at its end since it was `former`; none when anything else has changed, too. What was
 * worked out for the former list can then be continued instead of being begun anew.
 */
export function addedTo<Entry>(
  former: readonly Entry[],
  current: readonly Entry[],
): readonly Entry[] | undefined {
  const isContinued =
    current.length >= former.length && former.every((entry, position) => entry === current[position]);
  return isContinued ? current.slice(former.length) : undefined;
}
