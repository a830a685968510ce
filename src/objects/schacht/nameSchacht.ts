import type { Schacht } from '../../core/contracts/schacht.ts';
import { nameObject } from '../../core/display/nameObject.ts';

/** The number and the address of a manhole, or only its address if it has no number. */
export function nameSchacht({ number, address }: Pick<Schacht, 'number' | 'address'>): string {
  return nameObject({ label: `${number} · ${address}`, kind: 'Schacht' });
}
