/*
 * Assembles what the screens of one import show: its model's counts, issues grouped by severity, a
 * preview, a comparison with stored projects, and the choices made on approval. Nearly everything
 * is derived from a single model built at the start, so the parts agree with each other.
 * `hashModel` gives that model a fingerprint that depends on its content but not on the language
 * of its messages.
 */
import { createHash } from 'node:crypto';
import type { ImportModel, IssueSeverity } from '../../src/core/contracts/importModel.ts';
import type { ImportSession } from '../../src/core/contracts/projectImports.ts';
import type { Records } from '../Store.ts';
import { compareProjects } from './compareProjects.ts';
import { countModel } from './countModel.ts';
import { type FullImport, modelOf } from './modelOf.ts';
import { previewOf } from './previewOf.ts';
import { reviewSummary } from './reviewSummary.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** Returns the current state of an import for its screens. */
export function describeSession(records: Records, draft: FullImport, language: IssueLanguage): ImportSession {
  const { source, changes, approval, applied } = draft;
  const model = modelOf(draft, language);
  const counts = countModel(model);
  // Keeps the order of the model's issues, so errors and required reviews stay mixed as they were
  // found.
  const issuesOf = (...severities: IssueSeverity[]) =>
    model.issues.filter(({ severity }) => severities.includes(severity));
  const errors = issuesOf('ERROR', 'REVIEW_REQUIRED');
  // A required review blocks applying just as an error does; warnings and infos don't.
  const valid = errors.length === 0;
  const preview = previewOf(model);
  // A name given on approval replaces the model's in the preview and the metadata. The hash is
  // still taken from the unchanged model.
  const name = approval?.projectName ?? model.project.name;
  return {
    sessionId: draft.id,
    status: draft.status,
    sourceType: model.sourceMeta.sourceType,
    sourceFilename: source.fileName,
    version: draft.version,
    normalizedModelHash: hashModel(model),
    warningsAcknowledged: approval?.warningsAcknowledged ?? false,
    targetPlanStatus: approval?.targetPlanStatus ?? 'APPROVED',
    diff: compareProjects(records, draft, model.project),
    summary: {
      valid,
      canApply: valid,
      requiresResolutionBeforeApply: !valid,
      unresolvedAssignments: model.popPlans.flatMap(({ unresolvedAssignments }) => unresolvedAssignments),
      counts,
      appliedCounts: applied?.counts,
    },
    errors,
    warnings: issuesOf('WARNING'),
    infos: issuesOf('INFO'),
    previewModel: { ...preview, project: { ...preview.project, name } },
    sourceMetadata: {
      ...model.sourceMeta,
      projectName: name,
      locality: model.project.locality,
      popDesignations: model.pops.map(({ designation }) => designation),
      excelSourceAvailable: source.kind === 'EXCEL',
      popReviewRevision: changes.filter(({ kind }) => kind === 'POP').length,
    },
    reviewSummary: source.kind === 'PDF' ? reviewSummary(changes, model, language) : undefined,
    validatedAt: draft.updatedAt,
    projectId: applied?.projectId,
    failureReason: draft.failureReason,
  };
}

/** Memoized, since one answer needs the hash several times. */
const hashes = new WeakMap<ImportModel, string>();

/** Returns the same hash in every language, since the issues with their messages are excluded. */
export function hashModel(model: ImportModel): string {
  // Takes the issues out of a copy, so the model itself keeps them.
  const { issues: _, ...hashed } = model;
  // The JSON text follows the order of lists and properties, so the same records in another order
  // give another hash.
  const hash = hashes.get(model) ?? createHash('sha256').update(JSON.stringify(hashed)).digest('hex');
  // The key is the model object, not its content. A model must not be altered once it was hashed,
  // or its former hash would still be returned.
  hashes.set(model, hash);
  return hash;
}
