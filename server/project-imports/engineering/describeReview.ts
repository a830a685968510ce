import type { EngineeringReview } from '../../../src/core/contracts/engineeringReview.ts';
import { hashModel } from '../describeSession.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { describeWorkspace } from './describeWorkspace.ts';

/** The import checked as a network, as its panels see it now. */
export function describeReview(draft: FullImport, language: IssueLanguage): EngineeringReview {
  const model = modelOf(draft, language);
  return {
    version: draft.version,
    modelHash: hashModel(model),
    projectName: model.project.name,
    locality: model.project.locality,
    canApply: false,
    canUndo: false,
    metrics: {
      objectsCount: 0,
      cablesCount: 0,
      activeSplicesCount: 0,
      reservesCount: 0,
      blockerCount: 0,
      reviewRequiredCount: 0,
      infoCount: 0,
    },
    groups: [],
    history: [],
    workspace: describeWorkspace(draft, language),
  };
}
