import type { CableTube } from '../contracts/cables.ts';

/** A bundle of fibres as crews call it: "HK-Bd" on a trunk cable from a POP, else "Bd". */
export function formatTube({ number, origin }: Pick<CableTube, 'number' | 'origin'>): string {
  return `${origin === 'POP' ? 'HK-Bd' : 'Bd'} ${number}`;
}
