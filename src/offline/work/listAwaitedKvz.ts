import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';

/** Ids of the cabinets that a splice depends on: those that it names, or else those that its cables lead to. */
export function listAwaitedKvz(
  { offline, sourceCableId, targetCableId }: WorkAssignment,
  cables: readonly PackageCable[],
): readonly string[] {
  const named = offline?.dependencyKvzIds ?? [];
  if (named.length > 0) return named;
  const ownCables = cables.filter(({ id }) => id === sourceCableId || id === targetCableId);
  return ownCables.flatMap(({ kvzId }) => kvzId ?? []);
}
