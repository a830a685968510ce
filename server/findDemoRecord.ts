/** Finds the record of the demo company whose member has the given value. */
export function findDemoRecord<Thing extends object, Member extends keyof Thing>(
  things: ReadonlyMap<string, Thing>,
  member: Member,
  value: Thing[Member],
): Thing {
  const thing = [...things.values()].find((candidate) => candidate[member] === value);
  if (thing === undefined) throw new Error(`The demo company has no ${value}`);
  return thing;
}
