import type { PartialPdfAnalysis } from '../../core/contracts/projectImports.ts';

/** A PDF plan that the service could read only in part. */
export const testAnalysis: PartialPdfAnalysis = {
  sessionId: 'analysis-1',
  reviewRevision: 3,
  modelHash: 'hash-3',
  pageCount: 1,
  issues: [],
  popNodes: [],
  candidates: [],
  cables: [],
  rezizAssignments: [],
  connections: [],
};
