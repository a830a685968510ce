import { parseOperationWire } from '../../src/core/contracts/operations.ts';
import { addPhoto, removePhoto } from '../changes/changePhoto.ts';
import { projectRequest, request } from '../http/request.ts';
import { applyOperation } from '../operations/applyOperation.ts';
import { workKind } from '../operations/planOperation.ts';
import { found, Refusal } from '../Refusal.ts';

const longestPhoto = 10 * 1024 * 1024;

/** Photos of the work: their limits, and taking them in from a device's queue. */
export const photoRequests = [
  request('GET /photos/settings', {}, ({ store, user }) => ({
    caption: found(store.records.companies.get(user.companyId)).photoCaption,
  })),

  projectRequest('POST /work-photos/upload', { maxBytes: longestPhoto }, (call) => {
    const { project, store, bytes, change } = call;
    const wire = parseOperationWire(readHeader(call.headers['x-photo-operation']));
    if (wire.operationType !== 'PHOTO_UPLOAD') throw new Refusal(400, 'VALIDATION_ERROR');
    const { operationId: id, payload: metadata } = wire;
    const object = { kind: workKind(wire.objectType), id: wire.objectId };
    const result = applyOperation(project, wire, change(), () => ({
      isSatisfied: false,
      apply: (applied) => {
        addPhoto(project, object, applied, { id, metadata, bytes });
        store.files.write(id, bytes);
      },
    }));
    return { ...result, photoId: id, deliveryStatus: call.switches.photoDelivery ?? 'SYNCED' };
  }),

  projectRequest(
    'POST /work-photos/:photoId/remove',
    {},
    ({ store, project, user, bytes, param, change }) => {
      const wire = parseOperationWire(JSON.parse(bytes.toString()));
      if (wire.operationType !== 'PHOTO_DELETE' || wire.payload.photoId !== param('photoId')) {
        throw new Refusal(400, 'VALIDATION_ERROR');
      }
      return applyOperation(project, wire, change(), () => {
        const photo = found(project.photos.get(wire.payload.photoId));
        return {
          isSatisfied: photo.removedAt !== null,
          apply: (applied, version) => {
            removePhoto(photo, applied, { version, isAdmin: user.role === 'ADMIN' });
            store.files.remove(photo.id);
          },
        };
      });
    },
  ),
];

/** Headers hold no line breaks and no umlauts, so the operation travels as base64url. */
function readHeader(header: string | string[] | undefined): unknown {
  try {
    return JSON.parse(Buffer.from(String(header), 'base64url').toString());
  } catch {
    throw new Refusal(400, 'VALIDATION_ERROR');
  }
}
