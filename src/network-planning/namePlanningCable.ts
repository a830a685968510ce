import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import { nameMark, readCableName } from '../core/display/cableTwins.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { formatCableLook, formatOptionalCableSummary } from '../splice-plans/formatCableSummary.ts';

/** Returns where a cable leads, seen from the object with the given id. */
export function nameFarEnds({ ends }: Pick<PlanningCable, 'ends'>, hereId: string): string {
  return ends
    .filter(({ endpoint }) => endpoint.id !== hereId)
    .map(({ endpoint: { label, address } }) => cleanLabel([label, address].filter(Boolean).join(' · '), ''))
    .filter(Boolean)
    .join(' ↔ ');
}

/**
 * Describes a cable in three parts. If it has no name, `name` contains where it leads. `cables` must contain all
 * cables at one of its ends, since those between the same two points get a mark.
 */
export function describeCable(cable: PlanningCable, hereId: string, cables: readonly PlanningCable[]) {
  const [name, mark] = [readCableName(cable), nameMark(cable, cables)];
  const place = nameFarEnds(cable, hereId);
  const look = formatCableLook(cable);
  if (name) return { name: [name, mark].filter(Boolean).join(' · '), place, look };
  return place ? { name: place, place: mark, look } : { name: mark, place, look };
}

/** Returns the parts of `describeCable` in one line, for options and sentences. */
export function namePlanningCable(
  cable: PlanningCable | null | undefined,
  hereId: string,
  cables: readonly PlanningCable[],
): string {
  if (!cable) return formatOptionalCableSummary(cable);
  const { name, place, look } = describeCable(cable, hereId, cables);
  return [name, place, look].filter(Boolean).join(' · ');
}
