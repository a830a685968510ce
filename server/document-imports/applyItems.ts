/*
 * Builds the write that carries an import's chosen items into a project, for a preview as well as
 * for the real import. The items are reviewed and compared with existing objects before anything
 * is written, then written in order. Each written item gets the id of its object, and its entry
 * and regions are linked to that object. The outcome is a preview with either a blocker or the
 * applied import.
 */
import { APPLICATION_FIELDS, type ApplicationPreview } from '../../src/core/contracts/importApplication.ts';
import type { Change } from '../Change.ts';
import { logAtDocument } from '../changes/changeDocument.ts';
import type { PreviewedWrite } from '../changes/previewOnCopy.ts';
import { writeFields } from '../changes/writeFields.ts';
import { found, Refusal } from '../Refusal.ts';
import type { ApplicationItemRecord, ApplicationRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type Locate, readCreation } from './creatableKinds.ts';
import { findExisting } from './existingObjects.ts';
import { type FindReferred, locateIn, referredIn, targetOf } from './findReferred.ts';
import { inOrder, reviewItems } from './reviewItems.ts';

type Differences = ApplicationPreview['items'][number]['differences'];

/** Writes the selected items into the project, either all of them or none. */
export function applyItems(
  applicationId: string,
  change: Change,
): PreviewedWrite<Omit<ApplicationPreview, 'token'>, ApplicationRecord> {
  // The import is looked up by id in the project passed in, because that may be a copy. A record
  // captured from outside would belong to the original.
  return (project) => {
    const application = found(project.importApplications.get(applicationId));
    const reviewed = reviewItems(project, application);
    const chosen = reviewed.filter(({ item }) => item.selected && item.action !== 'SKIP');
    const refer = referredIn(project, application.items);
    // Has to run before writeItems. An update writes the address and note into the existing
    // object, after which they would no longer differ.
    const differences = new Map(
      chosen.map(({ item }) => [item.id, findDifferences(project, item, refer)] as const),
    );
    // One blocked item is enough to keep all from being written. The map of refusals is then
    // empty, and the reasons come from the review alone.
    const isBlocked = chosen.some((one) => one.isBlocked);
    const refused = isBlocked
      ? new Map<string, string>()
      : writeItems(project, change, application, inOrder(chosen.map(({ item }) => item)));
    // With five items of which four are chosen and one is refused, selectedCount is 4, blocked is
    // 1 and skipped is 1. Skipped therefore covers unselected items as well as those with the
    // action SKIP.
    const preview = {
      version: application.version,
      selectedCount: chosen.length,
      blocked: chosen.filter((one) => one.isBlocked || refused.has(one.item.id)).length,
      skipped: application.items.length - chosen.length,
      items: chosen.map(({ item: { id, objectType, action, fields, sources }, reasons }) => ({
        ...{ id, objectType, action, fields, sources: [...sources] },
        differences: differences.get(id) ?? {},
        reasons: [...reasons, ...[refused.get(id) ?? []].flat()],
      })),
    };
    // Items written before a refusal are not rolled back here, so the project passed in must be
    // one that can be dropped when a blocker comes back. An empty choice is blocked too.
    if (preview.blocked > 0 || chosen.length === 0) return { preview, blocker: 'IMPORT_BLOCKED' };
    // The preview above already holds the version from before this increase.
    Object.assign(application, { status: 'APPLIED', appliedAt: change.at, version: application.version + 1 });
    const document = found(project.documents.get(application.documentId));
    const changes = { count: chosen.length };
    logAtDocument(project, change, 'IMPORT_APPLICATION_APPLIED', document, { changes });
    return { preview, result: application };
  };
}

/** Writes the items into the project. Returns the reason for each item that the project refuses, by item id. */
function writeItems(
  project: ProjectRecord,
  change: Change,
  { items, counts }: ApplicationRecord,
  chosen: readonly ApplicationItemRecord[],
): Map<string, string> {
  const refused = new Map<string, string>();
  const locate = locateIn(items);
  for (const item of chosen) {
    // A refusal doesn't end the loop, so one run gathers the reasons of all refused items. Other
    // errors do end it.
    try {
      item.objectId = writeItem(project, change, item, locate);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      // Codes without an entry in the table, IMPORT_FIELDS_REQUIRED itself among them, are shown
      // as IMPORT_FIELDS_REQUIRED.
      refused.set(item.id, reasonsByCode[error.code] ?? 'IMPORT_FIELDS_REQUIRED');
      continue;
    }
    if (item.objectId === null) continue;
    const outcome = outcomes[item.action];
    // Two new POPs end up as 2 under the key 'created:Pop'.
    const key = `${outcome}:${item.objectType}`;
    counts[key] = (counts[key] ?? 0) + 1;
    tellSources(project, item, item.objectId);
  }
  return refused;
}

/**
 * SKIP needs no entry, because such items are never chosen.
 */
const outcomes: Readonly<Record<string, string>> = {
  CREATE: 'created',
  LINK_EXISTING: 'linked',
  UPDATE_DRAFT: 'updated',
};

/** Maps the project's error codes to reasons that the import shows. */
const reasonsByCode: Readonly<Record<string, string>> = {
  CONFLICT: 'IMPORT_TARGET_REQUIRED',
  CONNECTION_EXISTS: 'IMPORT_TARGET_REQUIRED',
  EVS_NUMBER_EXISTS: 'IMPORT_TARGET_REQUIRED',
  SELF_CONNECTION: 'IMPORT_SUPPORTED_ENDS_REQUIRED',
  DUCT_WRONG_LOCATION: 'IMPORT_WRONG_PHYSICAL_END',
  IMPORT_DEPENDENCY_REQUIRED: 'IMPORT_DEPENDENCY_REQUIRED',
};

function writeItem(
  project: ProjectRecord,
  change: Change,
  item: ApplicationItemRecord,
  locate: Locate,
): string | null {
  const targetId = targetOf(item);
  if (targetId === null) {
    const create = readCreation(item.objectType, item.fields);
    // Too few fields to create the object. writeItems catches this and reports it for the item.
    if (create === undefined) throw new Refusal(400, 'IMPORT_FIELDS_REQUIRED');
    return create(project, change, locate);
  }
  // A linked object is left as it is and only its id is returned.
  if (item.action === 'UPDATE_DRAFT') updatePlace(project, change, item, targetId);
  return targetId;
}

/** Updates only address and note. Names are changed on the object's own page, which shows what depends on them. */
function updatePlace(
  project: ProjectRecord,
  change: Change,
  { fields }: ApplicationItemRecord,
  id: string,
): void {
  const address = fields.address === undefined ? {} : { address: String(fields.address) };
  // A note wins over a description; either one ends up in the object's note. If both are missing,
  // the stored note stays untouched, as does the address when the document has none.
  const remark = fields.note ?? fields.description;
  const values = { ...address, ...(remark === undefined ? {} : { note: String(remark) }) };
  // Only POPs, Schachts and cabinets are searched, so an update has to target one of these.
  const place = project.pops.get(id) ?? project.schachts.get(id) ?? found(project.kvz.get(id));
  place.version += 1;
  writeFields(place, change, values);
}

/** Links the regions of an import entry to the object that was created from it. */
function tellSources(
  { importEntries, regions }: ProjectRecord,
  { entryId, objectType, targetType }: ApplicationItemRecord,
  objectId: string,
): void {
  const entry = importEntries.get(entryId ?? '');
  if (entry === undefined) return;
  // Otherwise the next import of this draft would create the object again.
  Object.assign(entry, { proposedAction: 'LINK', existingObjectId: objectId, version: entry.version + 1 });
  // Ids of regions that the project no longer has yield an empty list and drop out.
  for (const region of entry.regionIds.flatMap((id) => regions.get(id) ?? [])) {
    region.origin = { objectType: targetType ?? objectType, objectId };
    region.version += 1;
  }
}

/** Fields in which the document differs from the existing object. */
function findDifferences(
  project: ProjectRecord,
  item: ApplicationItemRecord,
  refer: FindReferred,
): Differences {
  const { objectType, targetType, fields } = item;
  const existing = findExisting(project, targetType ?? objectType, targetOf(item))?.fields;
  // An item that will create a new object has nothing to be compared with.
  if (existing === undefined) return {};
  // Values that refer to something are compared by its key, so two spellings of the same object
  // count as equal. Other values must be strictly equal.
  const isSame = (a: unknown, b: unknown) => (refer(a)?.key ?? a) === (refer(b)?.key ?? b);
  // A field that the document leaves out is no difference, since the import has no value to
  // propose for it.
  const differing = APPLICATION_FIELDS[objectType].filter(
    (field) => fields[field] !== undefined && !isSame(fields[field], existing[field]),
  );
  return Object.fromEntries(
    differing.map((field) => [field, { existing: existing[field] ?? null, proposed: fields[field] }]),
  );
}
