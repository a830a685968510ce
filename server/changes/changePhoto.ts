/*
 * Adds and removes the photos that document work at an object of the network. addPhoto gets the
 * bytes only to compare them with the metadata. The record in the project holds the metadata, the
 * author and the name of the storage provider, but not the image itself. Removing a photo sets a
 * time on its record instead of deleting it.
 */
import { createHash } from 'node:crypto';
import type { PhotoStorageProvider } from '../../src/core/contracts/photoStorage.ts';
import type { PhotoMetadata, PhotoScope } from '../../src/core/contracts/photos.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { findAssignment } from '../records/findPlan.ts';
import { findWorkObject, type WorkPoint } from '../records/findWorkObject.ts';
import type { PhotoRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * A photo before it has a record. The id and the storage provider come from the caller, and the
 * bytes are needed only for the check.
 */
export interface NewPhoto {
  readonly id: string;
  readonly metadata: PhotoMetadata;
  readonly bytes: Buffer;
  readonly storageProvider: PhotoStorageProvider;
}

/** Adds a photo. Refuses it if its bytes don't match the metadata, or if its scope doesn't exist at the object. */
export function addPhoto(
  project: ProjectRecord,
  object: WorkPoint,
  change: Change,
  photo: NewPhoto,
): PhotoRecord {
  const { id, metadata, bytes, storageProvider } = photo;
  found(findWorkObject(project, object));
  // The hash is compared as lowercase hex, so metadata with uppercase digits wouldn't match.
  const sha256 = createHash('sha256').update(bytes).digest('hex');
  if (bytes.length !== metadata.byteSize || sha256 !== metadata.sha256) {
    throw new Refusal(422, 'PHOTO_METADATA_INVALID');
  }
  checkScope(project, object, metadata.scope);
  const record: PhotoRecord = {
    ...metadata,
    id,
    kind: object.kind,
    objectId: object.id,
    authorId: change.userId,
    uploadedAt: change.at,
    storageProvider,
    version: 0,
    removedAt: null,
  };
  project.photos.set(id, record);
  return record;
}

/**
 * Only the author or an admin may remove a photo. The record stays in project.photos, so code that
 * lists photos has to look at removedAt.
 */
export function removePhoto(
  photo: PhotoRecord,
  change: Change,
  input: { readonly version: number; readonly isAdmin: boolean },
): void {
  if (photo.authorId !== change.userId && !input.isAdmin) throw new Refusal(403, 'FORBIDDEN');
  photo.version = nextVersion(photo.version, input.version);
  photo.removedAt = change.at;
}

/** A photo must document existing work of this object: a checklist item, a direction or a splice. */
function checkScope(project: ProjectRecord, object: WorkPoint, scope: PhotoScope): void {
  // The two refusals differ: 422 means that the scope doesn't belong to this object, 409 that the
  // splice exists but its plan isn't in force.
  if (!isScopeOf(project, object, scope)) throw new Refusal(422, 'PHOTO_SCOPE_INVALID');
  const plan = scope.type === 'SPLICE' ? project.plans.get(scope.planId) : undefined;
  if (plan !== undefined && plan.status !== 'APPROVED') throw new Refusal(409, 'PHOTO_WORK_CHANGED');
}

/**
 * The object's id is looked up among both KVz and Muffen. If the object is of another kind, the
 * lookup gives undefined and the scope counts as not matching.
 */
function isScopeOf(project: ProjectRecord, object: WorkPoint, scope: PhotoScope): boolean {
  const kvz = project.kvz.get(object.id);
  const muffe = project.muffen.get(object.id);
  switch (scope.type) {
    case 'GENERAL':
      return true;
    case 'POP_INSTALLATION':
      return object.kind === 'Pop';
    case 'KVZ_CHECKLIST':
      // Id and code must belong to the same item, so the id of one item with the code of another
      // is refused.
      return kvz?.checklist.some(({ id, code }) => id === scope.itemId && code === scope.code) ?? false;
    case 'MUFFE_CHECKLIST':
      return muffe?.checklist.some(({ id, code }) => id === scope.itemId && code === scope.code) ?? false;
    case 'MUFFE_DIRECTION':
      return muffe?.works.some(({ id }) => id === scope.workId) ?? false;
    case 'SPLICE': {
      const found = findAssignment(project, scope.assignmentId);
      // An unknown assignment fails the first comparison, so the plan's owner is read only if a
      // plan was found. The local name found hides the imported function in this block.
      return found?.plan.id === scope.planId && found.plan.ownerId === object.id;
    }
  }
}
