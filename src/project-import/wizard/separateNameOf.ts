import type { ImportSession } from '../../core/contracts/projectImports.ts';
import type { OpenImport } from './wizardState.ts';

/**
 * Returns the name that the project gets instead of the one in its file, or undefined. The approval fixes it:
 * neither the user's input nor the service's comparison changes it afterwards.
 */
export function separateNameOf(
  { status, diff }: ImportSession,
  { separateCopy, approvedName }: OpenImport,
): string | undefined {
  if (status === 'APPROVED' || status === 'APPLIED') return approvedName;
  return !diff.canApply && separateCopy.isChosen ? separateCopy.name.trim() : undefined;
}
