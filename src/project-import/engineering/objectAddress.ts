import { toSearchText } from '../../core/display/toSearchText.ts';
import { joinAddress } from '../shared/joinAddress.ts';
import { type AddressParts, splitAddress } from '../shared/splitAddress.ts';

/** The location of an object. The town has its own field, but users often write it into the address as well. */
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
 * Returns the place with the user's changes. A changed field replaces only its own part of the address; parts
 * without a field, such as "Hinterhaus", stay. A whole address entered as the street, or a postal code entered
 * before the town, also fills the fields that the user hasn't changed.
 */
export function writePlace(stored: Place, fields: PlaceFields): Place {
  const read = readPlaceFields(stored);
  const { more, town } = readPlace(stored);
  const isTyped = (name: keyof PlaceFields) => fields[name] !== read[name];
  // If the user has changed nothing, the address stays as stored. Only a town that `city` repeats is removed,
  // unless the address has parts without a field, such as "Hinterhaus".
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
  // A number at the end of the typed street is the house number, unless the stored name ends in one, too: in
  // "Straße 12 5", the 12 belongs to the name.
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

/** Returns the address without its town, and the town by itself. An address without a town gets the project's. */
export function separateTown({ address, city }: Place, locality: string): Place {
  const { town, more, street, houseNumber, postalCode } = readPlace({ address, city: city || locality });
  // If the address and `city` name different towns, the user has to decide.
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
  // Without a postal code, a town is recognised by its name, or because no other part could be one.
  const isOnlyTown = city === '' && postalCode === '' && others.length === 1 && !/\d/.test(others[0] ?? '');
  const more = isOnlyTown ? [] : others.filter((part) => !isSame(part, city));
  const namedTown = others.find((part) => !more.includes(part)) ?? '';
  return { street, houseNumber, postalCode, town: codedTown || namedTown, more };
}

/** Splits a part such as "12345 Ort". */
function splitTown(part: string): { code: string; town: string } {
  const [, code = '', town = ''] = postalPart.exec(part.trim()) ?? [];
  return { code, town };
}

/** An address can contain line breaks, and a comma between the street and the house number. */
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
