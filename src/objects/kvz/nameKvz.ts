import type { Kvz } from '../../core/contracts/kvz.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';

/** The title of a cabinet's pages. */
export function nameKvz({ number, address }: Pick<Kvz, 'number' | 'address'>): string {
  return cleanLabel(`${cleanLabel(number, 'KVz')} · ${address}`, 'KVz');
}
