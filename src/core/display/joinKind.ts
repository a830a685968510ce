/**
 * Joins the kind of an object with its name. Doesn't repeat the kind if the name begins with it, as many names do.
 */
export function joinKind(kind: string, name: string): string {
  const [start, rest] = [name.slice(0, kind.length), name.slice(kind.length)];
  const isSaid = start.toLowerCase() === kind.toLowerCase() && !/^\p{L}/u.test(rest);
  return isSaid ? name : `${kind} · ${name}`;
}
