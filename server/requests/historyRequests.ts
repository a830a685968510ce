import type { HistoryEntry } from '../../src/core/contracts/history.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { pageOfViews } from '../http/takePage.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { userRef } from '../views/people.ts';

/** Who changed what, newest first: in the whole project or at one object. */
export const historyRequests = [
  projectRequest('GET /history', {}, (call) => historyPage(call, call.query.get('kvzId'))),

  projectRequest('GET /network-history', {}, (call) =>
    historyPage(call, call.query.get('muffeId') ?? call.query.get('schachtId')),
  ),

  projectRequest('GET /pops/:popId/history', {}, (call) => historyPage(call, call.param('popId'))),
];

/** What happened to the cables that end at an object belongs to its history. */
function historyPage({ store, project, query }: ProjectCall, objectId: string | null) {
  const ids = new Set(
    objectId === null ? [] : [objectId, ...cablesAt(project, objectId).map(({ id }) => id)],
  );
  const entries = project.activity.filter((entry) => objectId === null || ids.has(entry.objectId));
  return pageOfViews(
    query,
    entries.reverse(),
    ({ id, action, createdAt, actorId, changes }): HistoryEntry => {
      return { id, action, createdAt, actor: userRef(store, actorId), changes };
    },
  );
}
