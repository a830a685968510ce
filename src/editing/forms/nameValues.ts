/** The fields that say what something is, the best first. */
const NAMING_FIELDS = [
  ...['name', 'designation', 'cableDesignation', 'title', 'number', 'drumNumber'],
  ...['address', 'note', 'observed'],
];

/** What to call something that was typed, or made of it; empty where no field says that. */
export function nameValues(values: object): string {
  const byName = new Map<string, unknown>(Object.entries(values));
  return String(NAMING_FIELDS.map((name) => byName.get(name)).find(Boolean) ?? '');
}
