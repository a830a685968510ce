/** A kind with the name of one of it. Many names begin with the kind, as on the plan that they are from. */
export function joinKind(kind: string, name: string): string {
  const [start, rest] = [name.slice(0, kind.length), name.slice(kind.length)];
  const isSaid = start.toLowerCase() === kind.toLowerCase() && !/^\p{L}/u.test(rest);
  return isSaid ? name : `${kind} · ${name}`;
}
