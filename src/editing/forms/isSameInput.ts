/** Whether two values of a form field are equal. Fields contain texts, flags, and lists, maps and sets of these. */
export function isSameInput(one: unknown, other: unknown): boolean {
  return Object.is(one, other) || describe(one) === describe(other);
}

function describe(input: unknown): string | undefined {
  return JSON.stringify(input, (_name, value) =>
    value instanceof Map || value instanceof Set ? [...value] : value,
  );
}
