/** For tests: the record of the demo company that has this name. */
export function findDemoRecord<Thing extends object>(
  things: ReadonlyMap<string, Thing>,
  member: keyof Thing,
  value: string,
): Thing {
  const thing = [...things.values()].find((candidate) => candidate[member] === value);
  if (thing === undefined) throw new Error(`The demo company has no ${value}`);
  return thing;
}
