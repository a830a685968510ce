/*
 * Builds a splice from whatever is known about its place, and returns it without storing it.
 */
import type { Creation } from '../Change.ts';
import type { AssignmentRecord } from '../records/plans.ts';
import { openProgress } from './openProgress.ts';

/**
 * Only the source tube is required. Id and progress are left out of the type, because createSplice
 * sets them itself.
 */
type SplicePlace = Pick<AssignmentRecord, 'sourceTubeId'> &
  Partial<Omit<AssignmentRecord, 'id' | 'progress'>>;

/** Creates a splice without progress. */
export function createSplice({ newId, at }: Creation, place: SplicePlace): AssignmentRecord {
  return {
    id: newId(),
    targetTubeId: null,
    evsId: null,
    cassetteId: null,
    positionId: null,
    note: null,
    source: null,
    requiresKvzReady: false,
    ...place,
    progress: openProgress(at),
  };
}
