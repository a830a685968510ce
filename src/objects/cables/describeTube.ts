import type { CableTube } from '../../core/contracts/cables.ts';
import { type CableReach, nameTube } from '../../core/display/nameTube.ts';

/** Describes a tube in the list of its cable: its name, its number of fibres, and its designation if it has one. */
export function describeTube({ number, rezizCount, designation }: CableTube, cable: CableReach): string {
  const name = `${nameTube(number, cable)} · ${rezizCount}F`;
  return designation ? `${name} · ${designation}` : name;
}
