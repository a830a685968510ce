/*
 * Serves the activity log of a project: as a whole, for one object, or narrowed by query
 * parameters. Entries are filtered and then reversed, which gives newest first as long as new
 * entries are pushed at the end; filter makes a new array, so reverse doesn't touch the log
 * itself. Object histories and the entityId filter both match the ids from idsOf, but a history
 * also looks for the ids of the object's cables.
 */
import {
  ACTIVITY_CATEGORIES,
  type ActivityEntry,
  type HistoryEntry,
} from '../../src/core/contracts/history.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { Refusal } from '../Refusal.ts';
import { categoryByAction } from '../records/activityActions.ts';
import { cablesEverAt } from '../records/cablesAt.ts';
import type { ActivityRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';
import { activityReference, findChangedRecord } from '../views/activityReference.ts';
import { userRef } from '../views/people.ts';
import { pageOfViews } from '../views/takePage.ts';

/** Who changed what, newest first, in the whole project or at one object. */
export const historyRequests = [
  projectRequest('GET /history', {}, (call) => historyPage(call, call.query.get('kvzId'))),

  projectRequest('GET /network-history', {}, (call) =>
    historyPage(call, call.query.get('muffeId') ?? call.query.get('schachtId')),
  ),

  projectRequest('GET /pops/:popId/history', {}, (call) => historyPage(call, call.param('popId'))),

  projectRequest('GET /activity', {}, (call) => {
    const { store, project, query } = call;
    // Built before the log is read, so that a bad parameter is refused even if the log is empty.
    const isMeant = readFilter(project, query);
    return pageOfViews(query, project.activity.filter(isMeant).reverse(), (entry): ActivityEntry => {
      const { actorId, source } = entry;
      const actor = userRef(store, actorId);
      return { ...entryView(call, entry), actor, object: activityReference(project, entry), source };
    });
  }),
];

/** The history of an object includes changes of its cables and splice plans. */
function historyPage(call: ProjectCall, objectId: string | null) {
  const { project, query } = call;
  // Without an object the set stays empty, and the filter below lets every entry through.
  const ids = new Set(
    objectId === null ? [] : [objectId, ...cablesEverAt(project, objectId).map(({ id }) => id)],
  );
  const entries = project.activity.filter(
    (entry) => objectId === null || idsOf(project, entry).some((id) => ids.has(id)),
  );
  return pageOfViews(query, entries.reverse(), (entry) => entryView(call, entry));
}

function entryView({ store }: ProjectCall, entry: ActivityRecord): HistoryEntry {
  const { id, action, createdAt, actorId, changes } = entry;
  return { id, action, createdAt, actor: userRef(store, actorId), changes };
}

/**
 * The ids by which an entry is found: those of the changed record, of the objects that it belongs to, and of a
 * cable that the change replaced.
 */
function idsOf(project: ProjectRecord, entry: ActivityRecord): string[] {
  // If the changed record isn't found, only the entry's own objectId and the replaced cable
  // remain. The last id lets a replacement be found by the old cable as well as by the new one.
  const shown = findChangedRecord(project, entry);
  const { replacedCableId } = entry.changes ?? {};
  const ids = [entry.objectId, shown?.id, shown?.muffeId, shown?.popId, shown?.bundleId, replacedCableId];
  return ids.filter((id) => typeof id === 'string');
}

/** Only entries that match all parameters are listed. */
function readFilter(project: ProjectRecord, query: URLSearchParams): (entry: ActivityRecord) => boolean {
  const [actorId, action, entityType] = ['actorId', 'action', 'entityType'].map((name) => query.get(name));
  const [entityId, documentId] = [query.get('entityId'), query.get('documentId')];
  const [from, to] = [readTime(query, 'from'), readTime(query, 'to')];
  const category = query.get('category');
  // An unknown category is refused, whereas an unknown action or entityType merely matches
  // nothing.
  if (category !== null && !ACTIVITY_CATEGORIES.some((known) => known === category)) {
    throw new Refusal(400, 'VALIDATION_ERROR');
  }
  // A missing actorId, action or entityType is replaced by the entry's own value, so that the
  // comparison holds. Both time limits are inclusive.
  return (entry) =>
    (actorId ?? entry.actorId) === entry.actorId &&
    (action ?? entry.action) === entry.action &&
    (entityType ?? entry.kind) === entry.kind &&
    (entityId === null || idsOf(project, entry).includes(entityId)) &&
    (documentId === null || entry.source?.documentId === documentId) &&
    (from === null || Date.parse(entry.createdAt) >= from) &&
    (to === null || Date.parse(entry.createdAt) <= to) &&
    (category === null || categoryByAction[entry.action] === category);
}

/**
 * Returns milliseconds, so that times with different offsets can be compared: 03:30+01:00 equals
 * 02:30Z. Without the check for NaN, an unreadable time would silently give an empty list, since
 * every comparison with NaN is false.
 */
function readTime(query: URLSearchParams, name: string): number | null {
  const text = query.get(name);
  if (text === null) return null;
  const time = Date.parse(text);
  if (Number.isNaN(time)) throw new Refusal(400, 'VALIDATION_ERROR');
  return time;
}
