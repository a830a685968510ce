import type { Muffe } from '../../core/contracts/muffe.ts';
import { joinMuffe } from '../../core/display/joinMuffe.ts';

/** The title of a closure's pages. */
export function nameMuffe({ schacht, designation }: Pick<Muffe, 'schacht' | 'designation'>): string {
  return joinMuffe(schacht.number, designation);
}
