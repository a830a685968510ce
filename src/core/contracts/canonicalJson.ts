/** Serializes a value to JSON that doesn't depend on the order in which its members were written. */
export function canonicalJson(value: unknown): string {
  if (typeof value !== 'object' || value === null) return JSON.stringify(value) ?? 'null';
  if (Array.isArray(value)) return `[${value.map(canonicalJson).join()}]`;
  let members = '';
  for (const [name, member] of Object.entries(value).sort(compareNames)) {
    if (member === undefined) continue;
    members += `${members && ','}${JSON.stringify(name)}:${canonicalJson(member)}`;
  }
  return `{${members}}`;
}

/**
 * Alphabetical order, lower case before upper case. Unlike `localeCompare`, it doesn't depend on the device's
 * language.
 */
function compareNames([a]: [string, unknown], [b]: [string, unknown]): number {
  const foldedA = a.toLowerCase();
  const foldedB = b.toLowerCase();
  if (foldedA === foldedB) return a > b ? -1 : 1;
  return foldedA < foldedB ? -1 : 1;
}
