import type { PartialPdfAnalysis } from '../../src/core/contracts/projectImports.ts';
import type { ImportRecord } from './ImportRecord.ts';

/** What could be read of a plan that isn't enough for a project, with what was decided about it. */
export function analysePartly({ id, changes }: ImportRecord): PartialPdfAnalysis {
  return {
    sessionId: id,
    reviewRevision: changes.length,
    modelHash: '',
    pageCount: 1,
    issues: [],
    popNodes: [],
    candidates: [],
    cables: [],
    rezizAssignments: [],
    connections: [],
  };
}
