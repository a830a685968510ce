import type { WorkObject } from '../../core/contracts/work.ts';

// Comparisons between an object as listed by the server and the device's copy of it.

/** Whether both have the same progress. Otherwise the details in the device's copy are outdated. */
export function hasSameProgress(known: WorkObject, listed: WorkObject): boolean {
  return known.status === listed.status && known.progress.percent === listed.progress.percent;
}

/**
 * Whether the device's copy is outdated. In finished work, only `updatedAt` shows that markers, labels or faults
 * have changed.
 */
export function isBehind(known: WorkObject, listed: WorkObject): boolean {
  const isOlder = Date.parse(known.updatedAt ?? '') < Date.parse(listed.updatedAt ?? '');
  return isOlder || listedState(known) !== listedState(listed);
}

/** An object's listed state as text, for comparison. Doesn't include `updatedAt`. */
export function listedState({ label, address, latitude, longitude, ...object }: WorkObject): string {
  const { status, progress, assignee, planNeedsReview = false, assignments = [] } = object;
  const splices = assignments.map((assignment) => [assignment.id, assignment.progress.completed]);
  return JSON.stringify([
    [label, address ?? null, latitude ?? null, longitude ?? null],
    [status, progress.percent, assignee?.id ?? null, planNeedsReview],
    splices,
  ]);
}
