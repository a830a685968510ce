import { toSearchText } from '../../core/display/toSearchText.ts';
import { joinAddress } from '../shared/joinAddress.ts';
import { type AddressParts, splitAddress } from '../shared/splitAddress.ts';

/** Where something stands. The town has a member of its own, but many write it into the address as well. */
export interface Place {
  readonly address: string;
  readonly city: string;
}

export interface PlaceFields extends AddressParts {
  readonly city: string;
}

const postalPart = /^(?:\p{L}{1,2}-)?(\d{4,5})(?: (.+))?$/u;

export function readPlaceFields(place: Place): PlaceFields {
  const { more: _, town, ...parts } = readPlace(place);
  return { ...parts, city: place.city || town };
}

const fieldNames = ['street', 'houseNumber', 'postalCode', 'city'] as const;

/**
 * A typed field changes nothing but its own part of the address. What no field shows, such as a rear building, stays. Many
 * type the whole line into the first field, and the postal code before the town: that counts for fields left as they were.
 */
export function writePlace(stored: Place, fields: PlaceFields): Place {
  const read = readPlaceFields(stored);
  const { more, town } = readPlace(stored);
  const isTyped = (name: keyof PlaceFields) => fields[name] !== read[name];
  // Only a town that has its own member as well may go from an address that nobody has touched.
  const isTownDoubled = town !== '' && isSame(town, stored.city);
  if (!fieldNames.some(isTyped) && (!isTownDoubled || more.length > 0)) {
    return { address: stored.address.trim(), city: stored.city };
  }
  const [street = '', ...typed] = splitParts(fields.street);
  const inStreet = splitTown(typed.find((part) => postalPart.test(part)) ?? '');
  const inCity = splitTown(isTyped('city') ? fields.city : '');
  const postalCode = (!isTyped('postalCode') && (inCity.code || inStreet.code)) || fields.postalCode.trim();
  const city = inCity.code ? inCity.town : (!isTyped('city') && inStreet.town) || fields.city.trim();
  const { houseNumber } = splitAddress(street);
  // Some streets end in a number themselves.
  const isNew = houseNumber !== '' && splitAddress(read.street).houseNumber === '';
  const isNumbered = houseNumber === fields.houseNumber.trim() || (isNew && !isTyped('houseNumber'));
  const others = new Set([...typed.filter((part) => !postalPart.test(part)), ...more]);
  const parts = [
    joinAddress(street, isNumbered ? '' : fields.houseNumber, ''),
    ...[...others].filter((part) => !isSame(part, city)),
    postalCode,
  ];
  return { address: parts.filter(Boolean).join(', '), city };
}

/** An address in one line, and its town apart from it: the one that it names itself, or else that of the project. */
export function separateTown({ address, city }: Place, locality: string): Place {
  const { town, more, street, houseNumber, postalCode } = readPlace({ address, city: city || locality });
  // Two towns that differ are left to the user.
  const isSeparable = town !== '' && (city === '' || isSame(town, city));
  if (!isSeparable) return { address: address.trim(), city: city || locality };
  const parts = [joinAddress(street, houseNumber, ''), ...more, postalCode];
  return { address: parts.filter(Boolean).join(', '), city: city || town };
}

function readPlace({ address, city }: Place) {
  const parts = splitParts(address);
  const postalAt = parts.findIndex((part) => postalPart.test(part));
  const { code: postalCode, town: codedTown } = splitTown(parts[postalAt] ?? '');
  const [first = '', ...others] = parts.filter((_, at) => at !== postalAt);
  const { street, houseNumber } = splitAddress(first);
  // Without a postal code before it, a town is known by its name, or as the only thing that it can be.
  const isOnlyTown = city === '' && postalCode === '' && others.length === 1 && !/\d/.test(others[0] ?? '');
  const more = isOnlyTown ? [] : others.filter((part) => !isSame(part, city));
  const namedTown = others.find((part) => !more.includes(part)) ?? '';
  return { street, houseNumber, postalCode, town: codedTown || namedTown, more };
}

/** A postal code and the town after it. */
function splitTown(part: string): { code: string; town: string } {
  const [, code = '', town = ''] = postalPart.exec(part.trim()) ?? [];
  return { code, town };
}

/** A cell can hold several lines, and a comma between the street and its number. */
function splitParts(address: string): string[] {
  return address
    .replace(/^([^,\d]+),\s*(\d{1,3}\s?\p{L}?\s*(?:,|$))/u, '$1 $2')
    .split(/[,\n]/)
    .map((part) => part.trim().replaceAll(/\s+/g, ' '))
    .filter(Boolean);
}

function isSame(part: string, town: string): boolean {
  return toSearchText(part) === toSearchText(town).trim();
}
