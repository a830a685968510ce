/*
 * Gives objects of different kinds one common shape for editing, and builds the metadata update
 * from the edited fields. `listObjects` maps the records of the workspace to that shape,
 * `readObject` splits one into form fields, and `draftObject` compares the fields with the same
 * object to write the address. Members that a kind lacks are filled in for display, and
 * `hasAddress` and `hasType` keep them out of the update.
 */
import type { ActionOf, EngineeringDraft } from '../../core/contracts/engineeringActions.ts';
import type { EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import type { EngineeringWorkspace } from '../../core/contracts/engineeringWorkspace.ts';
import { type PlaceFields, readPlaceFields, writePlace } from './objectAddress.ts';

export type ObjectKind = ActionOf<'UPDATE_OBJECT_METADATA'>['objectKind'];
/**
 * Also decides which tasks open with their own object: `objectOf` falls back to KVZ for a kind
 * that isn't listed here.
 */
export const OBJECT_KINDS: readonly ObjectKind[] = ['POP', 'SCHACHT', 'MUFFE', 'KVZ', 'CABLE'];

/** The details that the editor shows and changes, for objects of any kind. */
export interface DescribedObject {
  readonly id: string;
  readonly label: string;
  readonly address: string;
  readonly city: string;
  readonly type: string;
  readonly note: string;
}

export interface ObjectFields extends PlaceFields {
  readonly number: string;
  readonly type: string;
  readonly note: string;
}

/**
 * For these two kinds, the address shown is the one of the SCHACHT or the route of the cable. It
 * must not be sent back as an address of their own.
 */
export function hasAddress(kind: ObjectKind): boolean {
  return kind !== 'MUFFE' && kind !== 'CABLE';
}

export function hasType(kind: ObjectKind): boolean {
  return kind !== 'SCHACHT';
}

/** Returns the object that a task is about, or only a kind to start with if the editor can't change that object. */
export function objectOf(group: EngineeringGroup | undefined): { kind: ObjectKind; id?: string } {
  // Searching the list yields the narrower type without a cast, and undefined if there is no
  // group.
  const kind = OBJECT_KINDS.find((known) => known === group?.objectRef.kind);
  return kind && group ? { kind, id: group.objectRef.id } : { kind: 'KVZ' };
}

/**
 * The switch has no default, so the compiler can report a kind that lacks a case.
 */
export function listObjects(kind: ObjectKind, workspace: EngineeringWorkspace): readonly DescribedObject[] {
  switch (kind) {
    case 'POP':
      return workspace.pops.map(({ id, number, address, city, physicalType, note }) => {
        return { id, label: number, address, city, type: physicalType, note };
      });
    case 'SCHACHT':
      return workspace.schachts.map(({ id, number, address, city, note }) => {
        return { id, label: number, address, city, type: '', note };
      });
    case 'MUFFE':
      return workspace.muffes.map(({ id, designation, schachtAddress, muffeType, note }) => {
        return { id, label: designation, address: schachtAddress, city: '', type: muffeType, note };
      });
    case 'KVZ':
      return workspace.kvzs.map(({ id, number, address, city, housingType, note }) => {
        return { id, label: number, address, city, type: housingType, note };
      });
    case 'CABLE':
      return workspace.cables.map(({ id, designation, fromLabel, toLabel, cableType, note }) => {
        // An end without a label shows as a dash, for example "KVz 201 → —".
        const route = `${fromLabel || '—'} → ${toLabel || '—'}`;
        return { id, label: designation, address: route, city: '', type: cableType, note };
      });
  }
}

export function readObject({ label, address, city, type, note }: DescribedObject): ObjectFields {
  return { number: label, ...readPlaceFields({ address, city }), type, note };
}

/**
 * The fields must stem from `readObject` for this same object, because `writePlace` finds the
 * user's changes by comparing them with the stored place.
 */
export function draftObject(
  objectKind: ObjectKind,
  object: DescribedObject,
  fields: ObjectFields,
): EngineeringDraft {
  // An empty number is left out of the update, whereas an empty note, or an empty type where the
  // kind has one, is sent as an empty string.
  const number = fields.number.trim();
  return {
    kind: 'UPDATE_OBJECT_METADATA',
    objectKind,
    objectId: object.id,
    ...(number !== '' && { number }),
    ...(hasAddress(objectKind) && writePlace(object, fields)),
    ...(hasType(objectKind) && { type: fields.type.trim() }),
    note: fields.note.trim(),
  };
}
