import type { WorkObject } from '../../core/contracts/work.ts';

// What a list of the server says of an object, beside what the device knows of it: one rule for all who compare them.

/** Whether both tell of the same progress. What the device knows in detail holds no longer where work has gone on. */
export function hasSameProgress(known: WorkObject, listed: WorkObject): boolean {
  return known.status === listed.status && known.progress.percent === listed.progress.percent;
}

/** Markers, labels and faults of finished work move nothing but the time of the last change. */
export function isBehind(known: WorkObject, listed: WorkObject): boolean {
  const isOlder = Date.parse(known.updatedAt ?? '') < Date.parse(listed.updatedAt ?? '');
  return isOlder || listedState(known) !== listedState(listed);
}

/** All that a list tells of an object, but for its time. */
export function listedState({ label, address, latitude, longitude, ...object }: WorkObject): string {
  const { status, progress, assignee, planNeedsReview = false, assignments = [] } = object;
  const splices = assignments.map((assignment) => [assignment.id, assignment.progress.completed]);
  return JSON.stringify([
    [label, address ?? null, latitude ?? null, longitude ?? null],
    [status, progress.percent, assignee?.id ?? null, planNeedsReview],
    splices,
  ]);
}
