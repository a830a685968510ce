import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { formatOptionalCableSummary } from '../splice-plans/formatCableSummary.ts';

/** Where a cable leads to, seen from the object with this id. */
export function nameFarEnds({ ends }: Pick<PlanningCable, 'ends'>, hereId: string): string {
  return ends
    .filter(({ endpoint }) => endpoint.id !== hereId)
    .map(({ endpoint: { label, address } }) => cleanLabel([label, address].filter(Boolean).join(' · '), ''))
    .filter(Boolean)
    .join(' ↔ ');
}

/** A cable wherever one is chosen or listed: cables without a name differ only in where they lead to. */
export function namePlanningCable(cable: PlanningCable | null | undefined, hereId: string): string {
  const farEnds = cable ? nameFarEnds(cable, hereId) : '';
  return [farEnds, formatOptionalCableSummary(cable)].filter(Boolean).join(' · ');
}
