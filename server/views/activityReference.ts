import { ENTITY_KINDS } from '../../src/core/contracts/enumerations.ts';
import type { ObjectReference } from '../../src/core/contracts/history.ts';
import { joinKind } from '../../src/core/display/joinKind.ts';
import german from '../../src/translations/de.json' with { type: 'json' };
import type { ActivityRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';
import { findNearestRecord, objectReference, type RecordRef } from './objectReference.ts';

/** The object that a history entry is about. */
export function activityReference(project: ProjectRecord, entry: ActivityRecord): ObjectReference {
  const thing = thingOf(entry);
  const { kind, objectId: id } = entry;
  return thing ? objectReference(project, thing) : { kind, id, label: nameDocumentPart(project, entry) };
}

/** The network record whose page shows what was changed. */
export function findChangedRecord(project: ProjectRecord, entry: ActivityRecord) {
  const thing = thingOf(entry);
  return thing && findNearestRecord(project, thing);
}

/** Undefined if the entry is about a part of a document. */
function thingOf({ kind, objectId }: ActivityRecord): RecordRef | undefined {
  const known = ENTITY_KINDS.find((one) => one === kind);
  return known && { kind: known, objectId };
}

/** Regions have no name, and a deleted import entry has none either. */
function nameDocumentPart(project: ProjectRecord, { objectId }: ActivityRecord): string {
  const document = project.documents.get(objectId);
  if (document) return `${document.title} · ${document.documentVersion}`;
  const entry = project.importEntries.get(objectId);
  if (!entry) return '';
  const { number, designation, cableDesignation, tubeNumber } = entry.fields;
  const name = [number ?? designation ?? cableDesignation, tubeNumber && `Bd ${tubeNumber}`];
  return joinKind(german.editing.objects[entry.objectType], name.filter(Boolean).join(' · '));
}
