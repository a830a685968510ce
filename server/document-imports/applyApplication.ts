/*
 * Runs an import first as a preview and then for real. Both build their write with applyItems, so
 * the preview goes through the same code as the import itself, and the token given on applying is
 * handed on to applyPreviewed.
 */
import type { ApplicationApplyInput } from '../../src/core/contracts/importApplication.ts';
import type { Change } from '../Change.ts';
import { applyPreviewed, previewOnCopy } from '../changes/previewOnCopy.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { ApplicationRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { applyItems } from './applyItems.ts';
import { isStale } from './prepareApplication.ts';

/** Previews the import on a copy of the project. */
export function previewApplication(
  project: ProjectRecord,
  application: ApplicationRecord,
  change: Change,
  version: number,
) {
  checkOpen(project, application);
  nextVersion(application.version, version);
  return previewOnCopy(project, application.id, applyItems(application.id, change));
}

/** Applies an import as previewed. Refused attempts are recorded in the import. */
export function applyApplication(
  project: ProjectRecord,
  application: ApplicationRecord,
  change: Change,
  { version, token }: Omit<ApplicationApplyInput, 'acknowledge'>,
): ApplicationRecord {
  // Stands outside the try, so a refusal because the import is closed or stale adds no attempt.
  checkOpen(project, application);
  try {
    if (version !== application.version) throw new Refusal(409, 'IMPORT_PREVIEW_STALE');
    const write = applyItems(application.id, change);
    return applyPreviewed(project, application.id, token, write, 'IMPORT_PREVIEW_STALE');
  } catch (error) {
    // Only refusals are recorded, with their code. Every error is thrown on, so the caller still
    // learns of it.
    if (error instanceof Refusal) {
      application.attempts.push({ at: change.at, userId: change.userId, code: error.code });
    }
    throw error;
  }
}

function checkOpen(project: ProjectRecord, application: ApplicationRecord): void {
  // The status is checked first, so an applied import is reported as immutable even if its source
  // has changed since.
  if (application.status !== 'DRAFT') throw new Refusal(409, 'IMPORT_APPLICATION_IMMUTABLE');
  if (isStale(project, application)) throw new Refusal(409, 'IMPORT_SOURCE_STALE');
}
