import { ApplyInput, ApprovalInput } from '../../src/core/contracts/projectImports.ts';
import { request, type SignedInCall } from '../http/request.ts';
import { applyImport } from '../project-imports/applyImport.ts';
import { approveImport } from '../project-imports/approveImport.ts';
import { compareProjects } from '../project-imports/compareProjects.ts';
import { describeSession } from '../project-imports/describeSession.ts';
import { type FullImport, isFullImport, modelOf } from '../project-imports/modelOf.ts';
import { Refusal } from '../Refusal.ts';
import { importOf, languageOf } from './importRequests.ts';

/** The comparison with existing projects, the approval, and the creation of the project. */
export const importApprovalRequests = [
  request('GET /project-imports/:sessionId/diff', { adminOnly: true }, (call) => {
    const draft = fullImportOf(call);
    return { diff: compareProjects(call.store.records, draft, modelOf(draft, languageOf(call)).project) };
  }),

  request('POST /project-imports/:sessionId/approve', { adminOnly: true }, (call) => {
    const { store, read, change } = call;
    const [draft, language] = [fullImportOf(call), languageOf(call)];
    approveImport(store.records, draft, modelOf(draft, language), change(), read(ApprovalInput));
    return describeSession(store.records, draft, language);
  }),

  request('POST /project-imports/:sessionId/apply', { adminOnly: true }, (call) => {
    const { store, read, change } = call;
    const [draft, language] = [fullImportOf(call), languageOf(call)];
    // The idempotency key is only validated, since an import creates one project at most.
    read(ApplyInput);
    try {
      return applyImport(store.records, draft, modelOf(draft, language), change(), language);
    } finally {
      // Saved even if the import is refused, since its outcome is recorded.
      store.save();
    }
  }),
];

/** Finds an import that contains a whole project. */
function fullImportOf(call: SignedInCall): FullImport {
  const draft = importOf(call);
  if (!isFullImport(draft)) throw new Refusal(409, 'IMPORT_REVIEW_REQUIRED');
  return draft;
}
