import type { PackageCable } from '../../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../../core/contracts/work.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { nameObject } from '../../../core/display/nameObject.ts';

/** The cable that a splice's tube comes in with. */
export function nameSourceCable(
  { sourceCable, sourceCableId }: WorkAssignment,
  cables: readonly PackageCable[],
): string {
  const cable = cables.find(({ id }) => id === sourceCableId);
  return cleanLabel(sourceCable, nameObject({ label: cable?.label }));
}
