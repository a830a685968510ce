import { toSearchText } from '../../src/core/display/toSearchText.ts';

export const postalCode = /^(?:\p{L}{1,2}-)?\d{4,5}(?: |$)/u;

/** Normalizes a town for comparisons. Removes the postal code, which only some authors add. */
export function nameTown(town: string): string {
  return toSearchText(town.replace(postalCode, '') || town);
}
