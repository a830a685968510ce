type Members = [string, unknown][];

/** An answer as a service gives it that leaves out what is empty, for tests. A list keeps its items. */
export function leaveOutEmpty(answer: unknown): unknown {
  return mapMembers(answer, (members) =>
    members.filter(([name, member]) => name === 'items' || !isEmpty(member)),
  );
}

function isEmpty(value: unknown): boolean {
  const isNothing = [undefined, null, '', 0, false].some((empty) => empty === value);
  return isNothing || (Array.isArray(value) && value.length === 0);
}

export function mapMembers(value: unknown, choose: (members: Members) => Members): unknown {
  if (Array.isArray(value)) return value.map((item) => mapMembers(item, choose));
  if (typeof value !== 'object' || value === null) return value;
  const members = choose(Object.entries(value));
  return Object.fromEntries(members.map(([name, member]) => [name, mapMembers(member, choose)]));
}
