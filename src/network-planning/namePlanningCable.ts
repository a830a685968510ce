import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import { nameTwin } from '../core/display/cableTwins.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { formatCableSummary, formatOptionalCableSummary } from '../splice-plans/formatCableSummary.ts';

/** Where a cable leads to, seen from the object with this id. */
export function nameFarEnds({ ends }: Pick<PlanningCable, 'ends'>, hereId: string): string {
  return ends
    .filter(({ endpoint }) => endpoint.id !== hereId)
    .map(({ endpoint: { label, address } }) => cleanLabel([label, address].filter(Boolean).join(' · '), ''))
    .filter(Boolean)
    .join(' ↔ ');
}

/** What a cable is, where it stands beside its twins. `cables` are all at one of its ends, here and below. */
export function describeAmongTwins(cable: PlanningCable, cables: readonly PlanningCable[]): string {
  return [nameTwin(cable, cables), formatCableSummary(cable)].filter(Boolean).join(' · ');
}

/** A cable wherever one is chosen or listed: cables without a name differ only in where they lead to. */
export function namePlanningCable(
  cable: PlanningCable | null | undefined,
  hereId: string,
  cables: readonly PlanningCable[],
): string {
  if (!cable) return formatOptionalCableSummary(cable);
  return [nameFarEnds(cable, hereId), describeAmongTwins(cable, cables)].filter(Boolean).join(' · ');
}
