/** One text for one value, whatever order its members were written in. */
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
 * Dictionary order, small letters before capitals. Not the platform's own comparison: that follows the device's
 * language, and what was sealed with this text must open after the language has changed.
 */
function compareNames([a]: [string, unknown], [b]: [string, unknown]): number {
  const foldedA = a.toLowerCase();
  const foldedB = b.toLowerCase();
  if (foldedA === foldedB) return a > b ? -1 : 1;
  return foldedA < foldedB ? -1 : 1;
}
