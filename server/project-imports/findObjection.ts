/*
 * Decides whether an import may become a project, and reports just the first obstacle it meets.
 * The model supplies issues and plans, the draft its source and changes. The comparison with
 * existing projects runs last, using the name given with the approval or else the model's own.
 */
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { ImportApproval } from '../records/projectImports.ts';
import type { Records } from '../Store.ts';
import { compareProjects } from './compareProjects.ts';
import type { FullImport } from './modelOf.ts';
import { PlanReview } from './PlanReview.ts';

/**
 * Returns the error code for the reason why no project can be created from an import. Undefined if there is none.
 */
export function findObjection(
  records: Records,
  draft: FullImport,
  model: ImportModel,
  { warningsAcknowledged, projectName }: Omit<ImportApproval, 'modelHash'>,
): string | undefined {
  const { source, changes } = draft;
  const has = (wanted: string) => model.issues.some(({ severity }) => severity === wanted);
  // Unresolved assignments in a POP plan block the import even if no issue is severe enough.
  const isOpen =
    has('ERROR') ||
    has('REVIEW_REQUIRED') ||
    model.popPlans.some(({ unresolvedAssignments }) => unresolvedAssignments.length > 0) ||
    (source.kind === 'PDF' && !new PlanReview(changes).isComplete);
  if (isOpen) return 'IMPORT_VALIDATION_FAILED';
  if (has('WARNING') && !warningsAcknowledged) return 'WARNINGS_ACKNOWLEDGEMENT_REQUIRED';
  const { name, locality } = model.project;
  const diff = compareProjects(records, draft, { name: projectName ?? name, locality });
  return diff.canApply ? undefined : 'EXISTING_PROJECT_REQUIRES_REVIEW';
}
