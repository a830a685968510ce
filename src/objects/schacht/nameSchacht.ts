import type { Schacht } from '../../core/contracts/schacht.ts';
import { nameObject } from '../../core/display/nameObject.ts';

/** Number and address of a manhole; one that nobody has numbered goes by its address. */
export function nameSchacht({ number, address }: Pick<Schacht, 'number' | 'address'>): string {
  return nameObject({ label: `${number} · ${address}`, kind: 'Schacht' });
}
