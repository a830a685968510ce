/**
 * Returns the entries appended since `former`, or undefined if anything else has changed. Lets callers continue a
 * previous computation instead of starting over.
 */
export function findAppended<Entry>(
  former: readonly Entry[],
  current: readonly Entry[],
): readonly Entry[] | undefined {
  if (current.length < former.length) return undefined;
  for (let position = 0; position < former.length; position += 1) {
    if (former[position] !== current[position]) return undefined;
  }
  return current.slice(former.length);
}
