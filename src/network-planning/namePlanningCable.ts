import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import { nameMark, readCableName } from '../core/display/cableTwins.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { formatCableLook, formatOptionalCableSummary } from '../splice-plans/formatCableSummary.ts';

/** Where a cable leads to, seen from the object with this id. */
export function nameFarEnds({ ends }: Pick<PlanningCable, 'ends'>, hereId: string): string {
  return ends
    .filter(({ endpoint }) => endpoint.id !== hereId)
    .map(({ endpoint: { label, address } }) => cleanLabel([label, address].filter(Boolean).join(' · '), ''))
    .filter(Boolean)
    .join(' ↔ ');
}

/**
 * What a cable is called, where it leads to, and what it looks like. One without a name is known by where it leads to.
 * `cables` are all at one of its ends, here and below.
 */
export function describeCable(cable: PlanningCable, hereId: string, cables: readonly PlanningCable[]) {
  const [name, mark] = [readCableName(cable), nameMark(cable, cables)];
  const place = nameFarEnds(cable, hereId);
  const look = formatCableLook(cable);
  if (name) return { name: [name, mark].filter(Boolean).join(' · '), place, look };
  return place ? { name: place, place: mark, look } : { name: mark, place, look };
}

/** The same in one line, for a cable that is chosen or stands in a sentence. */
export function namePlanningCable(
  cable: PlanningCable | null | undefined,
  hereId: string,
  cables: readonly PlanningCable[],
): string {
  if (!cable) return formatOptionalCableSummary(cable);
  const { name, place, look } = describeCable(cable, hereId, cables);
  return [name, place, look].filter(Boolean).join(' · ');
}
