import type { AnalysisTopology } from '../../src/core/contracts/recognition.ts';
import type { AnalysisRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';

/** How the EVS numbers that a run has found compare to those that somebody has read on the pages. */
export function rateEvs(
  { referenceData }: ProjectRecord,
  { documentId, topology }: AnalysisRecord,
): NonNullable<AnalysisTopology['quality']> {
  const confirmed = [...referenceData.values()].filter(
    (record) =>
      record.documentId === documentId && record.status === 'CONFIRMED' && record.objectType === 'Evs',
  );
  const numbersOf = (values: readonly unknown[]) => new Set(values.filter(Boolean).map(String));
  const detected = numbersOf(
    topology.filter(({ kind }) => kind === 'Evs').map(({ fields }) => fields.number),
  );
  const reference = numbersOf(
    confirmed.filter(({ list }) => list === 'records').map(({ normalized }) => normalized?.number),
  );
  // Only where all numbers were looked for, another one is wrong.
  const isCovered = confirmed.some(({ metricScope }) => metricScope === 'UNIQUE_EVS_NUMBERS');
  const tp = [...detected].filter((number) => reference.has(number)).length;
  return {
    evsNumbers: {
      status: isCovered ? 'VALIDATED' : reference.size > 0 ? 'PARTIALLY_VALIDATED' : 'NOT_VALIDATED',
      ...{ detectedCount: detected.size, referenceCount: reference.size },
      ...{ tp, fp: isCovered ? detected.size - tp : 0, fn: reference.size - tp },
    },
    evsCableReferences: {
      unconfirmedPhysicalBindings: topology.filter(
        ({ type, status }) => type?.startsWith('EVS_') && status === 'NEW',
      ).length,
    },
  };
}
