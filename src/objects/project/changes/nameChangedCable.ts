import type { TechnicalChange } from '../../../core/contracts/technicalChanges.ts';
import type { KnownCable } from '../../../core/display/cableTwins.ts';
import { nameMentionedCable } from '../../../core/display/nameMentionedCable.ts';

/**
 * Returns the display name of the cable that a technical change is about. If one of the `changes` has replaced the
 * cable, its line identifier belongs to the new cable, so only the recorded name is right.
 */
export function nameChangedCable(
  { connection }: TechnicalChange,
  changes: readonly TechnicalChange[],
  cables: readonly KnownCable[],
): string {
  const isReplaced = changes.some(
    ({ mode, state, connection: { lineIdentifier, cableDesignation } }) =>
      mode === 'REPLACE' &&
      state === 'APPLIED' &&
      lineIdentifier === connection.lineIdentifier &&
      cableDesignation === connection.cableDesignation,
  );
  return nameMentionedCable(connection, isReplaced ? [] : cables);
}
