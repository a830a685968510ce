import type { ImportAnswer } from '../../src/core/contracts/projectImports.ts';
import { request, type SignedInCall } from '../http/request.ts';
import { analysePartly } from '../project-imports/analysePartly.ts';
import { describeSession } from '../project-imports/describeSession.ts';
import type { ImportRecord } from '../project-imports/ImportRecord.ts';
import type { IssueLanguage } from '../project-imports/writeIssue.ts';
import { found } from '../Refusal.ts';
import type { Store } from '../Store.ts';

/** Imports of whole projects: their list, the upload, and the decisions on the POP. */
export const importRequests = [
  request('GET /project-imports', { adminOnly: true }, () => ({ items: [] })),

  request('GET /project-imports/:sessionId', { adminOnly: true }, (call) =>
    answerImport(call, importOf(call)),
  ),
];

/** The import that the path names, of the user's own company. */
export function importOf({ store, user, param }: SignedInCall): ImportRecord {
  const draft = found(store.records.imports.get(param('sessionId')));
  return found(draft.companyId === user.companyId ? draft : undefined);
}

export function answerImport(call: SignedInCall, draft: ImportRecord): ImportAnswer {
  const { source } = draft;
  if (source.kind === 'PARTIAL_PDF') return analysePartly(draft);
  return describeSession(call.store.records, { ...draft, source }, languageOf(call));
}

/** What the browser asks for counts unless the user has chosen a language. */
export function languageOf({ user, headers }: SignedInCall): IssueLanguage {
  if (user.languageMode !== 'auto') return user.languageMode;
  return headers['accept-language']?.startsWith('ru') ? 'ru' : 'de';
}

/** Everything that changes an import raises its version. */
export function touchImport(store: Store, draft: ImportRecord): void {
  draft.version += 1;
  draft.updatedAt = store.now();
}
