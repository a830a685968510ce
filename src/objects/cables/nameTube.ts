import type { CableTube } from '../../core/contracts/cables.ts';

export function nameTube({ origin, number, rezizCount, designation }: CableTube): string {
  const name = `${origin === 'POP' ? 'HK-Bd' : 'Bd'} ${number} · ${rezizCount}F`;
  return designation ? `${name} · ${designation}` : name;
}
