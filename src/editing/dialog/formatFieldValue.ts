/**
 * Only null and undefined become a dash; 0, false and an empty text keep their own form.
 */
export function formatFieldValue(value: unknown): string {
  if (value === null || value === undefined) return '—';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
