/*
 * Creates, edits and reviews the entries of an import draft, and refuses requests that rest on an
 * outdated state. To be confirmed, an entry first goes through startComparison, which issues a
 * token, and then through reviewEntry, which compares that token and checks the entry against the
 * network again. An edit in between drops the token and sets the status back to REVIEWING, so the
 * comparison has to start over. The functions change the entry record in place, and throw their
 * refusals before they assign anything.
 */
import {
  type EntryReviewInput,
  IMPORT_ENTRY_FIELDS,
  type ImportEntryInput,
  type ImportEntryUpdateInput,
} from '../../src/core/contracts/importEntries.ts';
import type { Change } from '../Change.ts';
import { compareEntry, deviatesFromCorrection } from '../documents/compareEntry.ts';
import { isIdentified } from '../documents/isSameObject.ts';
import { listKnown, nameReferences } from '../documents/knownObjects.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { ActivityAction } from '../records/activityActions.ts';
import type { DocumentRecord, EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logAtDocument } from './changeDocument.ts';
import { createEntry } from './createEntry.ts';

/** Creates an entry that was typed by hand, with the regions that it was read from. */
export function typeEntry(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  input: ImportEntryInput,
): EntryRecord {
  // All regions are looked up and checked before the entry is created, so a region of another
  // document leaves the project unchanged.
  const regions = input.regionIds.map((id) => found(project.regions.get(id)));
  if (regions.some(({ documentId }) => documentId !== document.id)) throw new Refusal(404, 'NOT_FOUND');
  // For CREATE this is null, which replaces any id that the input contains.
  const existingObjectId = readTarget(project, input.objectType, input);
  const entry = createEntry(project, document, change, { ...input, existingObjectId });
  // The link is kept on both sides: the entry has the regions' ids, and each region points back to
  // its entry.
  for (const region of regions) region.entryId = entry.id;
  return entry;
}

/** An edited entry has to be reviewed again. */
export function updateEntry(
  project: ProjectRecord,
  entry: EntryRecord,
  change: Change,
  { version, fields, proposedAction, existingObjectId }: ImportEntryUpdateInput,
): void {
  const next = nextVersion(entry.version, version);
  // The fields are parsed with the schema of the entry's own type, since an edit can't change that
  // type. Parsing and the target check can throw, so the entry is assigned only afterwards.
  const update = {
    fields: IMPORT_ENTRY_FIELDS[entry.objectType].parse(fields),
    proposedAction,
    existingObjectId: readTarget(project, entry.objectType, { proposedAction, existingObjectId }),
  };
  Object.assign(entry, { ...update, version: next, status: 'REVIEWING', comparisonToken: null });
  logEntry(project, entry, change, 'IMPORT_ENTRY_UPDATED', { ...fields, proposedAction });
}

/** Returns a token for the entry's current state. Only a confirmation with this token is accepted. */
export function startComparison(entry: EntryRecord, change: Change, version: number): string {
  // The version rises here too, so a review must send the version from after the comparison
  // started, not the one from before.
  entry.version = nextVersion(entry.version, version);
  if (entry.status === 'NEW') entry.status = 'REVIEWING';
  entry.comparisonToken = change.newId();
  return entry.comparisonToken;
}

/** Records the review of an entry. The network doesn't change. */
export function reviewEntry(
  project: ProjectRecord,
  entry: EntryRecord,
  change: Change,
  input: EntryReviewInput,
): void {
  const next = nextVersion(entry.version, input.version);
  if (input.status === 'CONFIRMED') {
    // A token from an earlier comparison is refused, because a newer comparison or an edit has
    // replaced it since.
    if (entry.comparisonToken !== input.comparisonToken) throw new Refusal(409, 'STALE_WRITE');
    checkConfirmation(project, entry);
  }
  const { status, reason } = input;
  // The token is used up whatever the new status is. Another confirmation needs a new comparison.
  Object.assign(entry, { status, version: next, comparisonToken: null });
  logEntry(project, entry, change, 'IMPORT_ENTRY_REVIEWED', { status, reason });
}

function checkConfirmation(project: ProjectRecord, entry: EntryRecord): void {
  const { objectType, fields, proposedAction, existingObjectId } = entry;
  if (!isIdentified(objectType, nameReferences(project, fields))) {
    throw new Refusal(409, 'IMPORT_FIELDS_REQUIRED');
  }
  // The target is checked again, because the object may have gone since the entry was saved. Only
  // the refusal matters here, not the returned id.
  readTarget(project, objectType, { proposedAction, existingObjectId });
  const { candidates } = compareEntry(project, entry);
  // A new object is refused as long as the comparison finds even one candidate. The user has to
  // choose another action, or change the fields.
  if (proposedAction === 'CREATE' && candidates.length > 0) {
    throw new Refusal(409, 'IMPORT_MATCH_REQUIRES_DECISION');
  }
  const target = candidates.find(({ id }) => id === existingObjectId);
  if (proposedAction === 'LINK' && target && deviatesFromCorrection(target)) {
    throw new Refusal(409, 'MANUAL_CORRECTION_CONFLICT');
  }
}

/** Returns the id of the existing object, which every action except CREATE needs. */
function readTarget(
  project: ProjectRecord,
  kind: EntryRecord['objectType'],
  { proposedAction, existingObjectId }: Pick<EntryRecord, 'proposedAction' | 'existingObjectId'>,
): string | null {
  if (proposedAction === 'CREATE') return null;
  // A missing id matches no known object, so it is refused in the same way as an unknown one.
  if (!listKnown(project, kind).some(({ id }) => id === existingObjectId)) {
    throw new Refusal(409, 'IMPORT_TARGET_REQUIRED');
  }
  return existingObjectId;
}

function logEntry(
  project: ProjectRecord,
  { id, documentId }: EntryRecord,
  change: Change,
  action: ActivityAction,
  changes: Readonly<Record<string, unknown>>,
): void {
  const document = found(project.documents.get(documentId));
  logAtDocument(project, change, action, document, { part: { kind: 'ImportEntry', id }, changes });
}
