/*
 * Lists the photos of a project's work, serves their images, and applies their upload and removal.
 * Both writes arrive as operations and go through `applyOperation`, which receives a callback that
 * tells whether the goal is already reached and how to reach it. A photo's record is in
 * `project.photos` and its bytes are in `store.files`, both under the id of the upload operation,
 * so a write has to keep the two in step.
 */
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import { parseOperationWire } from '../../src/core/contracts/operations.ts';
import type { PhotoStorageProvider } from '../../src/core/contracts/photoStorage.ts';
import { PhotoScope } from '../../src/core/contracts/photos.ts';
import { addPhoto, removePhoto } from '../changes/changePhoto.ts';
import { FileAnswer } from '../http/FileAnswer.ts';
import { type ProjectCall, projectRequest, request } from '../http/request.ts';
import { applyOperation } from '../operations/applyOperation.ts';
import { workKind } from '../operations/planOperation.ts';
import { found, Refusal } from '../Refusal.ts';
import type { PhotoStorageRecord } from '../records/photoStorage.ts';
import { photoContext, photoView } from '../views/photoView.ts';
import { pageOfViews } from '../views/takePage.ts';
import { companyOf } from './companyRequests.ts';
import { workPointOf } from './workPointOf.ts';

/**
 * 10 MiB, or 10,485,760 bytes, as the limit for the body of an upload.
 */
const longestPhoto = 10 * 1024 * 1024;
const photosOnPage = 12;

/** Photos of the work: what they can document, their upload from a device's queue, and their display. */
export const photoRequests = [
  request('GET /photos/settings', {}, (call) => ({ caption: companyOf(call).photoCaption })),

  projectRequest('GET /work-photos/context/:kind/:objectId', {}, (call) => {
    const { store, project, query } = call;
    return photoContext(store, project, workPointOf(call), query.get('assignmentId'));
  }),

  projectRequest('GET /work-photos/list/:kind/:objectId', {}, (call) => {
    const { store, project, query } = call;
    const { id: objectId } = workPointOf(call);
    const scope = readScope(query.get('scope'));
    // A removed photo keeps its record, so it has to be filtered out here. Comparing b with a puts
    // the latest upload first.
    const photos = [...project.photos.values()]
      .filter((photo) => photo.objectId === objectId && photo.removedAt === null)
      .filter((photo) => scope === undefined || canonicalJson(photo.scope) === scope)
      .sort((a, b) => b.uploadedAt.localeCompare(a.uploadedAt));
    return pageOfViews(query, photos, (photo) => photoView(store, photo), photosOnPage);
  }),

  // The server doesn't resize photos, so both requests return the same file.
  projectRequest('GET /work-photos/:photoId/thumb', {}, answerImage),
  projectRequest('GET /work-photos/:photoId/image', {}, answerImage),

  projectRequest('POST /work-photos/upload', { maxBytes: longestPhoto }, (call) => {
    const { project, store, bytes, change } = call;
    // The body is the image itself, so the operation that describes it travels in a header.
    const wire = parseOperationWire(readHeader(call.headers['x-photo-operation']));
    // Any other operation could be well-formed too, but its payload wouldn't describe a photo to
    // add.
    if (wire.operationType !== 'PHOTO_UPLOAD') throw new Refusal(400, 'VALIDATION_ERROR');
    const { operationId: id, payload: metadata } = wire;
    const object = { kind: workKind(wire.objectType), id: wire.objectId };
    const result = applyOperation(project, wire, change(), () => ({
      isSatisfied: false,
      apply: (applied) => {
        // The storage is checked before anything is written. If it refuses, neither a record nor a
        // file is left behind, and the device can send the same operation again.
        const storageProvider = openStorage(companyOf(call).photoStorage);
        addPhoto(project, object, applied, { id, metadata, bytes, storageProvider });
        store.files.write(project.id, id, bytes);
      },
    }));
    // This looks at the photo's record and not at the company's setting, which may have changed
    // since the photo was stored. Storage other than Google Drive is reported as `SYNCED`, unless
    // the test controls dictate a status.
    const isInDrive = project.photos.get(id)?.storageProvider === 'GOOGLE_DRIVE';
    const deliveryStatus = call.testControls.photoDelivery ?? (isInDrive ? 'DRIVE_CONFIRMED' : 'SYNCED');
    return { ...result, photoId: id, deliveryStatus };
  }),

  projectRequest(
    'POST /work-photos/:photoId/remove',
    {},
    ({ store, project, user, bytes, param, change }) => {
      const wire = parseOperationWire(JSON.parse(bytes.toString()));
      // The photo is named in both the path and the operation. They must agree, otherwise the
      // operation would remove a photo other than the one addressed.
      if (wire.operationType !== 'PHOTO_DELETE' || wire.payload.photoId !== param('photoId')) {
        throw new Refusal(400, 'VALIDATION_ERROR');
      }
      return applyOperation(project, wire, change(), () => {
        const photo = found(project.photos.get(wire.payload.photoId));
        // A photo that is already removed counts as satisfied, so a second removal has nothing
        // left to do.
        return {
          isSatisfied: photo.removedAt !== null,
          // The record stays in `project.photos` and only the file is deleted. `isSatisfied`
          // relies on that record when another removal arrives.
          apply: (applied, version) => {
            removePhoto(photo, applied, { version, isAdmin: user.role === 'ADMIN' });
            store.files.remove(project.id, photo.id);
          },
        };
      });
    },
  ),
];

/**
 * Record and file are looked up separately, because a removed photo still has its record but no
 * file. Either one missing ends in a refusal.
 */
function answerImage({ store, project, param }: ProjectCall): FileAnswer {
  const { id, mime } = found(project.photos.get(param('photoId')));
  return new FileAnswer(found(store.files.read(project.id, id)), mime, { 'Cache-Control': 'no-store' });
}

/** Serializes a scope, so that scopes can be compared whatever the order of their members. */
function readScope(text: string | null): string | undefined {
  // Without the parameter the result is undefined, which the list takes as no filter. Malformed
  // JSON throws here and is answered with 400.
  return text === null ? undefined : canonicalJson(PhotoScope.parse(JSON.parse(text)));
}

/** Refuses photos while the company's drive can't store them. Devices keep such photos and retry. */
function openStorage({ provider, drives }: PhotoStorageRecord): PhotoStorageProvider {
  // The local server needs no connection. For a drive that was never connected the conduct is
  // undefined, which isn't `WORKS` either, so such a drive is refused as well.
  if (provider !== 'LOCAL_SERVER' && drives[provider].connection?.conduct !== 'WORKS') {
    throw new Refusal(503, 'PHOTO_DRIVE_UNAVAILABLE');
  }
  return provider;
}

/** Headers can't contain line breaks or umlauts, so the operation is encoded as base64url. */
function readHeader(header: string | string[] | undefined): unknown {
  // A missing header becomes the text `undefined`, whose decoded bytes aren't JSON, so the request
  // fails here instead of going on without an operation.
  return JSON.parse(Buffer.from(String(header), 'base64url').toString());
}
