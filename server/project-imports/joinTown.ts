import { nameTown, postalCode } from './nameTown.ts';

/** Some addresses have no comma before the postal code. */
const separator = /[,\n]| (?=(?:\p{L}{1,2}-)?\d{4,5} \p{L})/u;

/**
 * Joins street and town into one line. The street's cell often repeats the town, and either cell can have the
 * postal code.
 */
export function joinTown(street: string, city: string): string {
  if (city === '') return street;
  const parts = street.split(separator).map((part) => part.trim());
  const town = nameTown(city);
  const named = parts.find((part) => nameTown(part) === town);
  if (named !== undefined) {
    const isCodeNew = postalCode.test(city) && !postalCode.test(named);
    return isCodeNew ? [...parts.filter((part) => part && part !== named), city].join(', ') : street;
  }
  // The address ends with just the postal code, so only the town's name is appended.
  const isCoded = parts.at(-1)?.replace(postalCode, '') === '' && street !== '';
  return isCoded ? `${street} ${city.replace(postalCode, '')}` : [street, city].filter(Boolean).join(', ');
}
