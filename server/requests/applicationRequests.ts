import { VersionInput } from '../../src/core/contracts/fields.ts';
import {
  ApplicationApplyInput,
  ApplicationItemsInput,
  ApplicationStartInput,
} from '../../src/core/contracts/importApplication.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { pageOfViews } from '../http/takePage.ts';
import { applyItems } from '../importing/applyItems.ts';
import { changeItems } from '../importing/changeItems.ts';
import { isStale, prepareApplication } from '../importing/prepareApplication.ts';
import { applyPreviewed, previewOnCopy } from '../plans/previewOnCopy.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { ApplicationRecord } from '../records/documents.ts';
import { applicationView, pastApplicationView } from '../views/applicationView.ts';
import { userRef } from '../views/people.ts';
import { documentOf } from './documentRequests.ts';

/** Bringing what a document says into the project. */
export const applicationRequests = [
  projectRequest('GET /documents/:documentId/import-applications', { adminOnly: true }, (call) => {
    const { store, project, query } = call;
    const { id } = documentOf(call);
    const past = [...project.importApplications.values()].filter(({ documentId }) => documentId === id);
    return pageOfViews(query, past.reverse(), (application) => pastApplicationView(store, application));
  }),

  projectRequest('POST /documents/:documentId/import-applications', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    const document = documentOf(call);
    const analysis = found(project.analyses.get(read(ApplicationStartInput).jobId));
    if (analysis.documentId !== document.id) throw new Refusal(404, 'NOT_FOUND');
    return { id: prepareApplication(project, document, analysis, change()).id };
  }),

  projectRequest('GET /import-applications/:applicationId', { adminOnly: true }, (call) =>
    applicationView(call.project, applicationOf(call), call.query),
  ),

  projectRequest(
    'PATCH /import-applications/:applicationId/items',
    { adminOnly: true, maxBytes: 128 * 1024 },
    (call) => {
      const application = applicationOf(call);
      changeItems(call.project, application, call.change(), call.read(ApplicationItemsInput));
      return { version: application.version };
    },
  ),

  projectRequest('POST /import-applications/:applicationId/preview', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    const application = applicationOf(call);
    checkOpen(call, application);
    nextVersion(application.version, read(VersionInput).version);
    return previewOnCopy(project, application.id, applyItems(application.id, change()));
  }),

  projectRequest('POST /import-applications/:applicationId/apply', { adminOnly: true }, (call) => {
    const { store, project, read, change, user } = call;
    const application = applicationOf(call);
    const { version, token } = read(ApplicationApplyInput);
    checkOpen(call, application);
    const attempt = change();
    try {
      if (version !== application.version) throw new Refusal(409, 'IMPORT_PREVIEW_STALE');
      const write = applyItems(application.id, attempt);
      const { status } = applyPreviewed(project, application.id, token, write, 'IMPORT_PREVIEW_STALE');
      return { application: { status } };
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      application.errors.push({ at: attempt.at, actor: userRef(store, user.id).name, code: error.code });
      store.save();
      throw error;
    }
  }),
];

function applicationOf({ project, param }: ProjectCall): ApplicationRecord {
  return found(project.importApplications.get(param('applicationId')));
}

function checkOpen({ project }: ProjectCall, application: ApplicationRecord): void {
  if (application.status !== 'DRAFT') throw new Refusal(409, 'IMPORT_APPLICATION_IMMUTABLE');
  if (isStale(project, application)) throw new Refusal(409, 'IMPORT_SOURCE_STALE');
}
