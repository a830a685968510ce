import type { Muffe } from '../../core/contracts/muffe.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';

/** The heading of a closure's pages. A manhole without a number of its own isn't named. */
export function nameMuffe({ schacht, designation }: Pick<Muffe, 'schacht' | 'designation'>): string {
  const number = schacht.number.startsWith('INTERNAL-') ? '' : cleanLabel(schacht.number, '');
  return [number, designation].filter(Boolean).join(' / ');
}
