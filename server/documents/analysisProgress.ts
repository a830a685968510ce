/*
 * Turns the age of a recognition run into a state, a stage and numbers to show. The age as a share
 * of the run's duration is compared with fixed thresholds, after errors and cancellation have been
 * dealt with. `requireResult` looks at the publication instead, not at the clock.
 */
import type { AnalysisJob } from '../../src/core/contracts/recognition.ts';
import { Refusal } from '../Refusal.ts';
import type { AnalysisRecord } from '../records/documents.ts';

type Progress = Pick<AnalysisJob, 'state' | 'stage' | 'progress' | 'processedPages'>;

/**
 * Progress of a recognition run. It is derived from the clock alone, so it continues after a restart of the server.
 */
export function analysisProgress(run: AnalysisRecord, pageCount: number, now: number): Progress {
  const shareAt = (time: number) => (time - Date.parse(run.createdAt)) / run.duration;
  const stoppedAt = run.cancelRequestedAt === null ? now : Date.parse(run.cancelRequestedAt);
  // A failed run stands still at 60% with all pages processed, whatever the time. A cancelled one
  // stands still where it was cancelled.
  const share = run.errorCode === null ? shareAt(stoppedAt) : GEOMETRY_FROM;
  const reached = {
    progress: Math.round(100 * Math.min(1, share)),
    processedPages: Math.min(pageCount, Math.floor(pageCount * (share / GEOMETRY_FROM))),
  };
  if (run.errorCode !== null) return { state: 'FAILED', stage: 'FAILED', ...reached };
  // Cancelling takes a fifth of the duration. Until then, the run keeps the stage it had.
  if (run.cancelRequestedAt !== null && shareAt(now) >= share + CANCELLING) {
    return { state: 'CANCELLED', stage: 'CANCELLED', ...reached };
  }
  if (run.cancelRequestedAt === null && share >= 1) {
    return { state: run.isReviewed ? 'COMPLETED' : 'REVIEW_REQUIRED', stage: 'DONE', ...reached };
  }
  if (share < EXTRACTION_FROM) return { state: 'QUEUED', stage: 'QUEUED', progress: 0, processedPages: 0 };
  const stage = share < GEOMETRY_FROM ? 'EXTRACTION' : share < PUBLISHING_FROM ? 'GEOMETRY' : 'PUBLISHING';
  return { state: 'RUNNING', stage, ...reached };
}

/** In fractions of a run's duration. */
const EXTRACTION_FROM = 0.1;
const GEOMETRY_FROM = 0.6;
const PUBLISHING_FROM = 0.85;
const CANCELLING = 0.2;

export function isActive(run: AnalysisRecord, now: number): boolean {
  // The number of pages doesn't affect the state.
  const { state } = analysisProgress(run, 0, now);
  return state === 'QUEUED' || state === 'RUNNING';
}

/** Throws if a run has no results yet. */
export function requireResult(run: AnalysisRecord): AnalysisRecord {
  if (run.publishedAt === null) throw new Refusal(409, 'RECOGNITION_NOT_READY');
  return run;
}
