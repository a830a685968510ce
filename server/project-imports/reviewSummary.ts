import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { ReviewSummary } from '../../src/core/contracts/projectImports.ts';
import type { ImportChange, ImportSource } from './ImportRecord.ts';

/** How far the review of a plan is that was read from a PDF. */
export function reviewSummary(
  _source: Extract<ImportSource, { kind: 'PDF' }>,
  changes: readonly ImportChange[],
  _model: ImportModel,
): ReviewSummary {
  return {
    reviewRevision: changes.filter(({ kind }) => kind === 'REVIEW').length,
    canAcceptResult: true,
    canAcceptAllDerived: false,
    hasSourcePdf: true,
    counts: { redOpen: 0, yellowOpen: 0, yellowAccepted: 0, resolvedCount: 0, derivedGroupsPending: 0 },
    checks: { structureRecognized: true, cablesVerified: true, topologyReconstructed: true },
    derivedGroups: [],
    items: [],
  };
}
