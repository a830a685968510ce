/*
 * These routes take a document's import analysis to an application and carry that application
 * through to the project, for administrators only. Posting to a document prepares an application
 * from one of its analyses and answers with just the id. The other routes find the application by
 * that id to show it, change its items, preview it and apply it. Clients send a version with a
 * preview, and a change to the items answers with the version that the application has afterwards.
 */
import { VersionInput } from '../../src/core/contracts/fields.ts';
import {
  ApplicationApplyInput,
  ApplicationItemsInput,
  ApplicationStartInput,
} from '../../src/core/contracts/importApplication.ts';
import { applicationView, pastApplicationView } from '../document-imports/applicationView.ts';
import { applyApplication, previewApplication } from '../document-imports/applyApplication.ts';
import { changeItems } from '../document-imports/changeItems.ts';
import { prepareApplication } from '../document-imports/prepareApplication.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import type { ApplicationRecord } from '../records/documents.ts';
import { pageOfViews } from '../views/takePage.ts';
import { documentOf } from './documentRequests.ts';

/** Applying a document's import draft to the project. */
export const applicationRequests = [
  projectRequest('GET /documents/:documentId/import-applications', { adminOnly: true }, (call) => {
    const { store, project, query } = call;
    const { id } = documentOf(call);
    // A Map yields its values in the order they were added, and `filter` returns a new array, so
    // the reversing below leaves the store alone. Applications added as A, B, C are listed as C,
    // B, A.
    const past = [...project.importApplications.values()].filter(({ documentId }) => documentId === id);
    return pageOfViews(query, past.reverse(), (application) => pastApplicationView(store, application));
  }),

  projectRequest('POST /documents/:documentId/import-applications', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    const document = documentOf(call);
    const analysis = found(project.analyses.get(read(ApplicationStartInput).jobId));
    // The job id comes from the body and is looked up in the whole project, so it may belong to
    // another document. Without this check, that document's analysis would be prepared under the
    // document in the path.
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
    return previewApplication(project, applicationOf(call), change(), read(VersionInput).version);
  }),

  projectRequest('POST /import-applications/:applicationId/apply', { adminOnly: true }, (call) => {
    const { store, project, read, change } = call;
    // The body is read before the save, so if reading it throws, the save isn't reached.
    const input = read(ApplicationApplyInput);
    // Saved even if the request is refused, since the failed attempt is recorded.
    store.save();
    const { status } = applyApplication(project, applicationOf(call), change(), input);
    return { application: { status } };
  }),
];

function applicationOf({ project, param }: ProjectCall): ApplicationRecord {
  return found(project.importApplications.get(param('applicationId')));
}
