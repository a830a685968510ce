type Members = [string, unknown][];

/** For tests: removes empty values from an answer, as a service may do. Lists named `items` are kept. */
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
