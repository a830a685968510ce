/*
 * Checks the stages that a recognition run passes through and how a cancelled one ends, with fixed
 * times instead of the real clock.
 */
import { expect, it } from 'vitest';
import type { AnalysisRecord } from '../records/documents.ts';
import { analysisProgress } from './analysisProgress.ts';

const start = Date.UTC(2030, 0, 1);
const run: AnalysisRecord = {
  ...{ id: '', documentId: '', startedById: '', createdAt: new Date(start).toISOString(), duration: 5000 },
  ...{
    ocr: true,
    version: 0,
    cancelRequestedAt: null,
    isReviewed: false,
    errorCode: null,
    publishedAt: null,
  },
  ...{ entryIds: [], evidence: [], edges: [], topology: [], warnings: [] },
};

it('advances a recognition run with the clock', () => {
  // The run takes 5000 ms, so 2500 ms is half of it. Pages are read in the first 60%: 4 × 0.5 /
  // 0.6 is 3.33, rounded down to 3.
  const seen = [0, 1000, 2500, 3500, 4500, 5000].map((after) => analysisProgress(run, 4, start + after));
  expect(seen.map(({ state, stage, processedPages }) => [state, stage, processedPages])).toEqual([
    ['QUEUED', 'QUEUED', 0],
    ['RUNNING', 'EXTRACTION', 1],
    ['RUNNING', 'EXTRACTION', 3],
    ['RUNNING', 'GEOMETRY', 4],
    ['RUNNING', 'PUBLISHING', 4],
    ['REVIEW_REQUIRED', 'DONE', 4],
  ]);
});

it('never completes a recognition run that is being cancelled', () => {
  // Cancelled at 98%, it takes another 20% to stop, which is 5900 ms after the start.
  const cancelled = { ...run, cancelRequestedAt: new Date(start + 4900).toISOString() };
  const seen = [4950, 5500, 5901, 900_000].map((after) => analysisProgress(cancelled, 4, start + after));
  expect(seen.map(({ state }) => state)).toEqual(['RUNNING', 'RUNNING', 'CANCELLED', 'CANCELLED']);
});
