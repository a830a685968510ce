import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import { nameTwin, readCableName } from '../core/display/cableTwins.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { formatCableLook, formatOptionalCableSummary } from '../splice-plans/formatCableSummary.ts';
import { translate } from '../translations/translate.ts';

/** Where a cable leads to, seen from the object with this id. */
export function nameFarEnds({ ends }: Pick<PlanningCable, 'ends'>, hereId: string): string {
  return ends
    .filter(({ endpoint }) => endpoint.id !== hereId)
    .map(({ endpoint: { label, address } }) => cleanLabel([label, address].filter(Boolean).join(' · '), ''))
    .filter(Boolean)
    .join(' ↔ ');
}

/**
 * What a cable is called, where it leads to, and what it looks like. Cables without a name differ only in where they lead to.
 * `cables` are all at one of its ends, here and below.
 */
export function describeCable(cable: PlanningCable, hereId: string, cables: readonly PlanningCable[]) {
  const name = [readCableName(cable), nameTwin(cable, cables)].filter(Boolean).join(' · ');
  const place = nameFarEnds(cable, hereId);
  const look = formatCableLook(cable);
  return name ? { name, place, look } : { name: place || translate('reziz.physicalCable'), place: '', look };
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
