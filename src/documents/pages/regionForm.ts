import { z } from 'zod';
import { searchAllIn, searchAnswer } from '../../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { FieldValues } from '../../core/contracts/editing.ts';
import {
  ENTITY_KINDS,
  type EntityKind,
  IMPORT_ENTRY_KINDS,
  type ImportEntryKind,
} from '../../core/contracts/enumerations.ts';
import { trimmedText, Version } from '../../core/contracts/fields.ts';
import type { Rectangle } from '../../core/contracts/pageGeometry.ts';
import {
  SELECTION_TYPES,
  type SourceRegion,
  type SourceRegionInput,
  type SourceRegionUpdateInput,
} from '../../core/contracts/sourceRegions.ts';
import { nameNote } from '../../core/display/nameNote.ts';
import { regionPath } from '../documentPaths.ts';
import { canSendEntry } from '../draft/entryFields.ts';
import type { PlacedRectangle } from '../viewer/PageRegion.ts';
import { allRegionsQuery, regionQuery, regionsPath } from './regionQueries.ts';

/** An existing region, with its new area if the user has drawn one, or the area for a new region. */
export type EditedRegion =
  | { readonly region: SourceRegion; readonly drawn?: PlacedRectangle }
  | { readonly region?: undefined; readonly drawn: PlacedRectangle };

/**
 * REGION only stores the region, LINK links it to an existing object, DRAFT also creates an entry of the import
 * draft.
 */
export const REGION_ACTIONS = ['REGION', 'LINK', 'DRAFT'] as const;

export const RegionForm = z.object({
  version: Version.optional(),
  selectionType: z.enum(SELECTION_TYPES),
  note: trimmedText(0, 4000),
  action: z.enum(REGION_ACTIONS),
  objectType: z.enum(ENTITY_KINDS),
  objectId: z.string(),
  fields: FieldValues,
});
export type RegionForm = z.infer<typeof RegionForm>;

/** Returns the initial values of the form for a region. */
export function beginRegion(region: SourceRegion | undefined): RegionForm {
  const { selectionType = 'OBJECT', note, origin } = region ?? {};
  return {
    note: nameNote(note ?? ''),
    selectionType,
    action: origin ? 'LINK' : 'REGION',
    objectType: origin?.objectType ?? 'Kvz',
    objectId: origin?.objectId ?? '',
    fields: {},
  };
}

/**
 * Returns the changes to the form when the user chooses another action. Choices for the previous action are
 * cleared.
 */
export function changeRegionAction(action: string, objectType: string) {
  return { action, objectType: isEntryKind(objectType) ? objectType : 'Kvz', objectId: '', fields: {} };
}

export function isEntryKind(kind: string): kind is ImportEntryKind {
  return IMPORT_ENTRY_KINDS.some((one) => one === kind);
}

export function isEntityKind(kind: string): kind is EntityKind {
  return ENTITY_KINDS.some((one) => one === kind);
}

/** Whether the form contains everything that the chosen action needs. */
export function isRegionComplete({
  action,
  objectType,
  objectId,
  fields,
}: Readonly<Pick<RegionForm, 'objectId' | 'fields'> & { action: string; objectType: string }>): boolean {
  if (action === 'LINK') return objectId !== '';
  return action !== 'DRAFT' || (isEntryKind(objectType) && canSendEntry(objectType, fields));
}

interface Place {
  readonly projectId: string;
  readonly documentId: string;
}

export function createRegion(
  { projectId, documentId }: Place,
  { pageNumber, x, y, width, height }: PlacedRectangle,
  { note, selectionType, action, objectType, objectId, fields }: RegionForm,
): ServerWrite {
  const place = { x, y, width, height, pageNumber };
  const search = searchAllIn(allRegionsQuery(projectId, documentId, pageNumber), (row) =>
    isSamePlace(row, place),
  );
  return serverWrite<SourceRegionInput>(
    'POST',
    regionsPath(projectId, documentId),
    {
      ...place,
      note,
      selectionType,
      ...(action === 'LINK' && { objectType, objectId }),
      ...(action === 'DRAFT' &&
        isEntryKind(objectType) && {
          entryData: { objectType, fields, proposedAction: 'CREATE', existingObjectId: null, regionIds: [] },
        }),
    },
    search,
  );
}

export function updateRegion(
  { projectId, documentId }: Place,
  region: SourceRegion,
  place: PlacedRectangle,
  { version = region.version, note, selectionType, action, objectType, objectId }: RegionForm,
): ServerWrite {
  // For a region from an analysis, the note is the code of a reason, which the form shows translated. The code is
  // kept unless the user has changed the text.
  const stored = region.note ?? '';
  const kept = note === nameNote(stored) ? stored : note;
  const { x, y, width, height } = place;
  const origin = action === 'LINK' ? { objectType, objectId } : { objectType: null, objectId: null };
  const search = searchAnswer(regionQuery(projectId, documentId, region.id), (now) => {
    const isStored =
      isSamePlace(now, place) &&
      now.selectionType === selectionType &&
      (now.note ?? '') === kept &&
      (now.origin?.objectId ?? null) === origin.objectId;
    return isStored ? now : undefined;
  });
  return serverWrite<SourceRegionUpdateInput>(
    'PATCH',
    regionPath(projectId, documentId, region.id),
    { version, rectangle: { x, y, width, height }, note: kept, selectionType, ...origin },
    search,
  );
}

function isSamePlace(region: Rectangle, { x, y, width, height }: Rectangle): boolean {
  return region.x === x && region.y === y && region.width === width && region.height === height;
}
