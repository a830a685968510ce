import type { CableConnection } from '../core/contracts/cables.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { translate } from '../translations/translate.ts';

type Summarised = Pick<CableConnection, 'cableDesignation' | 'cableColor' | 'rezizCount'> &
  Partial<Pick<CableConnection, 'lineIdentifier'>>;

/** A cable in one line: its name, else the line that it is known by, its colour, its fibres. */
export function formatCableSummary(cable: Summarised): string {
  const { cableDesignation, lineIdentifier, cableColor, rezizCount } = cable;
  return [
    cleanLabel(cableDesignation || lineIdentifier, ''),
    translate(cableColor ? `reziz.colors.${cableColor}` : 'simplePlanning.unknownColor'),
    rezizCount ? `${rezizCount}F` : translate('manualPlanning.unknownCapacity'),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** The same for a cable that may have been removed since it was chosen. */
export function formatOptionalCableSummary(cable: Summarised | null | undefined): string {
  return cable ? formatCableSummary(cable) : translate('planningFlow.missingCable');
}
