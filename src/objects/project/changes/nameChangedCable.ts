import type { TechnicalChange } from '../../../core/contracts/technicalChanges.ts';
import type { KnownCable } from '../../../core/display/cableTwins.ts';
import { nameMentionedCable } from '../../../core/display/nameMentionedCable.ts';

/**
 * Returns the display name of the cable that a technical change is about. If one of the `changes` has replaced the
 * cable, its line identifier belongs to the new cable, so only the recorded name is right. A change in preparation is
 * about a current cable, even if an earlier one had the same name.
 */
export function nameChangedCable(
  { connection, state }: TechnicalChange,
  changes: readonly TechnicalChange[],
  cables: readonly KnownCable[],
): string {
  const hasReplacedIt = (other: TechnicalChange) =>
    other.mode === 'REPLACE' &&
    other.state === 'APPLIED' &&
    other.connection.lineIdentifier === connection.lineIdentifier &&
    other.connection.cableDesignation === connection.cableDesignation;
  const isReplaced = state !== 'DRAFT' && changes.some(hasReplacedIt);
  return nameMentionedCable(connection, isReplaced ? [] : cables);
}
