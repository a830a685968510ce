import type { CableTube } from '../../core/contracts/cables.ts';
import { type CableReach, nameTube } from '../../core/display/nameTube.ts';

/** A tube in the list of its cable: its name, its fibres, and what somebody has called it. */
export function describeTube({ number, rezizCount, designation }: CableTube, cable: CableReach): string {
  const name = `${nameTube(number, cable)} · ${rezizCount}F`;
  return designation ? `${name} · ${designation}` : name;
}
