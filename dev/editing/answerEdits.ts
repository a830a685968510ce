/*
 * Answers the edit requests of the fixture project with fixed data by replacing window.fetch.
 * Nothing is stored, so an applied change isn't seen in later reads.
 */
import { projectId } from '../../src/editing/editingFixtures.ts';

const preview = {
  before: { note: null },
  after: { note: 'Faser 3 getauscht' },
  changes: {},
  dependencies: {
    completed: 2,
    bindings: [],
    cables: [],
    performedMontage: 0,
    plans: [{ id: projectId, revision: 2, status: 'APPROVED' }],
  },
  requiresRevision: true,
  blockers: [],
  token: 'x',
};

const rows: Readonly<Record<string, object>> = {
  SplicePlan: { version: 1, status: 'APPROVED', muffeId: projectId, note: 'Nach Ortstermin' },
  SpliceAssignment: { version: 1, muffeId: projectId, planId: projectId, note: null },
  SpliceProposal: { version: 1, planId: projectId, evsNumber: 3, cassetteNumber: 1, positionCode: 'A' },
};

/** Stands in for the server where this page edits records of its own. */
export function answerEdits(): void {
  const { fetch } = window;
  window.fetch = async (request, options) => {
    // Without the edit prefix the split gives one part, path is undefined and the request goes on
    // to the earlier fetch.
    const [, path] = String(request).split(`/projects/${projectId}/edit/`);
    return path === undefined ? fetch(request, options) : Response.json(answer(path));
  };
}

function answer(path: string): object {
  // The middle part, the id, is skipped: "SplicePlan/<id>/preview" gives kind "SplicePlan" and
  // step "preview". Without a third part the record itself is answered.
  const [kind = '', , step] = path.split('/');
  if (step === 'preview') return preview;
  if (step === 'apply') return { revisionId: projectId, row: { muffeId: projectId } };
  return { row: rows[kind], fields: ['note'], choices: {}, canEdit: true, manual: null, history: [] };
}
