export interface AddressParts {
  readonly street: string;
  readonly houseNumber: string;
  readonly postalCode: string;
}

/** A house number at the end of a line, such as "8a", "12 a", "12-14", "7/2" or "8a–c". */
const houseNumber = /\s(\d+\s?\p{L}?(?:\s?[-–/+]\s?(?:\d+\s?\p{L}?|\p{L}))*)$/u;

/** Splits a one-line address into its fields. A town after the postal code is dropped. */
export function splitAddress(address: string): AddressParts {
  const [first = '', second = ''] = address.split(',').map((part) => part.trim());
  const postalCode = /^(\d{4,5})\b/.exec(second)?.[1] ?? '';
  const number = houseNumber.exec(first);
  if (!number) return { street: first, houseNumber: '', postalCode };
  return { street: first.slice(0, number.index).trim(), houseNumber: number[1] ?? '', postalCode };
}
