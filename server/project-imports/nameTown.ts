import { toSearchText } from '../../src/core/display/toSearchText.ts';

export const postalCode = /^(?:\p{L}{1,2}-)?\d{4,5}(?: |$)/u;

/** What is compared of a town: some write its postal code with it. */
export function nameTown(town: string): string {
  return toSearchText(town.replace(postalCode, '') || town);
}
