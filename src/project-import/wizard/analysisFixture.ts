import type { PartialPdfAnalysis } from '../../core/contracts/projectImports.ts';

/** A plan that was read in part, for tests. */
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
