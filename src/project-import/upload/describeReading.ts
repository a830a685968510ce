import type { PartialAssignment, PartialCable } from '../../core/contracts/projectImports.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';

/** Describes in one line what was read of a cable. */
export function describeCable(cable: PartialCable, unknown: string): string {
  const { label, rezizCount, ductCount, ductDiameterMm, ductColor, printedLengthMeters } = cable;
  const hasDucts = ductCount !== null && ductDiameterMm !== null;
  return joinKnown([
    label,
    rezizCount === null ? unknown : `${rezizCount}F`,
    hasDucts && `${ductCount}×${ductDiameterMm} mm`,
    ductColor,
    formatMetres(printedLengthMeters),
  ]);
}

/** Describes a row of the plan's fibre table. */
export function describeAssignment(assignment: PartialAssignment, reserveText: string): string {
  const { observedBd, observedHkBd, evsNumber, reserve } = assignment;
  return joinKnown([
    `Bd ${observedBd ?? '?'}`,
    `HK-Bd ${observedHkBd ?? '?'}`,
    evsNumber !== null && `EVS ${evsNumber}`,
    reserve && reserveText,
  ]);
}

function joinKnown(parts: readonly (string | false)[]): string {
  return parts.filter(Boolean).join(' · ');
}
