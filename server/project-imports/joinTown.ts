import { toSearchText } from '../../src/core/display/toSearchText.ts';

const postalCode = /^(?:\p{L}{1,2}-)?\d{4,5}(?: |$)/u;

/** Some leave out the comma before the postal code. */
const separator = /[,\n]| (?=(?:\p{L}{1,2}-)?\d{4,5} \p{L})/u;

/** An address in one line. Its cell often names the town that has a cell of its own, and either can have the postal code. */
export function joinTown(street: string, city: string): string {
  const parts = street.split(separator).map((part) => part.trim());
  const isNamed = parts.some((part) =>
    [part, part.replace(postalCode, '')].some((town) => toSearchText(town) === toSearchText(city)),
  );
  if (city === '' || isNamed) return street;
  // The code alone is left at the end.
  const isCoded = parts.at(-1)?.replace(postalCode, '') === '' && street !== '';
  return isCoded ? `${street} ${city.replace(postalCode, '')}` : [street, city].filter(Boolean).join(', ');
}
