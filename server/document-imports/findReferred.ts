import type { FieldValues } from '../../src/core/contracts/editing.ts';
import { APPLICATION_KINDS, type ApplicationKind } from '../../src/core/contracts/importApplication.ts';
import { Refusal } from '../Refusal.ts';
import type { ApplicationItemRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Locate } from './creatableKinds.ts';
import { type ExistingObject, existingKey, listExisting } from './existingObjects.ts';

/** The object that a field of an import refers to. */
export interface Referred {
  readonly kind: ApplicationKind;
  /** A planned object that is linked to an existing one has the same key as the existing one. */
  readonly key: string;
  readonly fields: FieldValues;
  /** The item that plans the object. Undefined for an existing object that no item refers to. */
  readonly item: ApplicationItemRecord | undefined;
}

export type FindReferred = (key: unknown) => Referred | undefined;

/** Returns a function that finds planned objects by item id, and existing objects by `existingKey`. */
export function referredIn(project: ProjectRecord, items: Iterable<ApplicationItemRecord>): FindReferred {
  const planned = new Map([...items].map((item) => [item.id, item]));
  const lists = new Map<ApplicationKind, ReadonlyMap<string, ExistingObject>>();
  const findExisting = (kind: ApplicationKind, id: string) => {
    const known = lists.get(kind) ?? new Map(listExisting(project, kind).map((one) => [one.id, one]));
    lists.set(kind, known);
    return known.get(id);
  };
  const referToExisting = (kind: ApplicationKind, id: string, item?: ApplicationItemRecord) => {
    const fields = findExisting(kind, id)?.fields;
    return fields && { kind, key: existingKey(kind, id), fields, item };
  };
  return (key) => {
    const item = planned.get(String(key));
    if (item === undefined) {
      const existing = readExistingKey(key);
      return existing && referToExisting(existing.kind, existing.id);
    }
    const { objectType, targetType, fields } = item;
    const targetId = targetOf(item);
    if (targetId !== null) return referToExisting(targetType ?? objectType, targetId, item);
    return { kind: objectType, key: item.id, fields, item };
  };
}

/** Id of the existing object that an item is linked to. Null if the item creates a new object. */
export function targetOf({ action, targetId }: ApplicationItemRecord): string | null {
  return action === 'LINK_EXISTING' || action === 'UPDATE_DRAFT' ? targetId : null;
}

/** Returns a function that finds the object that a field refers to, either created by this import or existing. */
export function locateIn(items: readonly ApplicationItemRecord[]): Locate {
  const planned = new Map(items.map((item) => [item.id, item]));
  return (key) => {
    const item = planned.get(key);
    const place = item
      ? { kind: item.targetType ?? item.objectType, id: item.objectId }
      : readExistingKey(key);
    if (!place?.id) throw new Refusal(409, 'IMPORT_DEPENDENCY_REQUIRED');
    return { kind: place.kind, id: place.id };
  };
}

function readExistingKey(key: unknown) {
  const [, kindName, id = ''] = String(key).split(':');
  const kind = APPLICATION_KINDS.find((candidate) => candidate === kindName);
  return kind && { kind, id };
}
