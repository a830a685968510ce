/*
 * Sums up the quality of a run for EVS: rateRecognition supplies the comparison with confirmed
 * numbers, and the run's topology supplies the counts.
 */
import type { AnalysisTopology } from '../../src/core/contracts/recognition.ts';
import type { AnalysisRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { rateRecognition } from './rateRecognition.ts';

/** Compares the EVS numbers of a run with those that users confirmed, and counts EVS references still to review. */
export function rateEvs(
  project: ProjectRecord,
  run: AnalysisRecord,
): NonNullable<AnalysisTopology['quality']> {
  // Filtering by one type leaves at most one result, and none if users confirmed nothing for Evs.
  // The zeros below cover that case.
  const { results, confirmedCount } = rateRecognition(project, run, { objectType: 'Evs', pageNumber: null });
  const { status, tp, fp, fn } = results[0] ?? { status: 'NOT_VALIDATED', tp: 0, fp: 0, fn: 0 };
  const open = run.topology.filter(({ type, status }) => type?.startsWith('EVS_') && status === 'NEW');
  return {
    evsNumbers: {
      ...{ status, tp, fp, fn, referenceCount: confirmedCount },
      detectedCount: run.topology.filter(({ kind }) => kind === 'Evs').length,
    },
    evsCableReferences: { unconfirmedPhysicalBindings: open.length },
  };
}
