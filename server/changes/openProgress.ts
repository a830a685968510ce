import type { SpliceProgressRecord } from '../records/plans.ts';

/** The progress of a splice that nobody has worked on yet. */
export function openProgress(at: string): SpliceProgressRecord {
  return {
    version: 0,
    startedAt: null,
    completed: false,
    completedAt: null,
    updatedAt: at,
    updatedById: null,
    completionSource: 'WORKER',
    carriedFrom: null,
  };
}
