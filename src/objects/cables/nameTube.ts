import type { CableTube } from '../../core/contracts/cables.ts';
import { formatTube } from '../../core/display/formatTube.ts';

export function nameTube({ origin, number, rezizCount, designation }: CableTube): string {
  const name = `${formatTube({ number, origin })} · ${rezizCount}F`;
  return designation ? `${name} · ${designation}` : name;
}
