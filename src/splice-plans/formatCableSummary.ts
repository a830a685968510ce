import type { CableConnection } from '../core/contracts/cables.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { translate } from '../translations/translate.ts';

type Summarised = Pick<CableConnection, 'cableDesignation' | 'cableColor' | 'rezizCount'> &
  Partial<Pick<CableConnection, 'lineIdentifier'>>;

/** Describes a cable in one line: its name (or else its line identifier), its colour and its number of fibres. */
export function formatCableSummary(cable: Summarised): string {
  const { cableDesignation, lineIdentifier } = cable;
  return [cleanLabel(cableDesignation || lineIdentifier, ''), formatCableLook(cable)]
    .filter(Boolean)
    .join(' · ');
}

/** Describes a cable by its colour and its number of fibres. */
export function formatCableLook({
  cableColor,
  rezizCount,
}: Pick<Summarised, 'cableColor' | 'rezizCount'>): string {
  return [
    translate(cableColor ? `reziz.colors.${cableColor}` : 'simplePlanning.unknownColor'),
    rezizCount ? `${rezizCount}F` : translate('manualPlanning.unknownCapacity'),
  ].join(' · ');
}

/** Like `formatCableSummary`, but for a cable that may have been removed since it was chosen. */
export function formatOptionalCableSummary(cable: Summarised | null | undefined): string {
  return cable ? formatCableSummary(cable) : translate('planningFlow.missingCable');
}
