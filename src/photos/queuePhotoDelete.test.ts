import { expect, test } from 'vitest';
import type { QueuedOperation } from '../offline/offlineTypes.ts';
import { PROJECT_ID, testId, testOperation, USER_ID } from '../offline/testing/workFixtures.ts';
import { queuePhotoDelete } from './queuePhotoDelete.ts';

const target = { projectId: PROJECT_ID, objectId: testId('kvz'), kind: 'Kvz' } as const;

test.each<[string, Partial<QueuedOperation>, 'cancel' | 'remove later' | 'remove']>([
  ['cancels an upload that was never sent', {}, 'cancel'],
  [
    'cancels a refused upload',
    { syncStatus: 'REJECTED', lastError: 'PHOTO_SCOPE_INVALID', retryCount: 1 },
    'cancel',
  ],
  [
    'cancels an upload in conflict',
    { syncStatus: 'CONFLICT', lastError: 'PHOTO_WORK_CHANGED', retryCount: 1 },
    'cancel',
  ],
  [
    'removes a photo after its upload if that is parked with its project',
    { syncStatus: 'CONFLICT', lastError: 'PROJECT_DELETED' },
    'remove later',
  ],
  [
    'removes a photo after its upload if that was attempted before',
    { syncStatus: 'PENDING', retryCount: 1 },
    'remove later',
  ],
  ['removes a photo after its upload if that is being sent', { syncStatus: 'SYNCING' }, 'remove later'],
  ['removes a delivered photo', { syncStatus: 'SYNCED' }, 'remove'],
])('%s', async (_name, state, expected) => {
  const upload = testOperation(1, uploadWire, state);
  const photoId = upload.wire.operationId;
  const done: unknown[] = [];
  await queuePhotoDelete(
    {
      getVaultUserId: () => USER_ID,
      cancelOperation: async (id) => void done.push({ cancelled: id }),
      enqueueOperation: async (wire) => {
        done.push({ payload: wire.payload, dependsOn: wire.dependsOn });
        return { ...upload, wire };
      },
    },
    { ...target, photoId, version: 0, upload },
  );
  const payload = { photoId };
  expect(done).toEqual([
    {
      cancel: { cancelled: photoId },
      'remove later': { payload, dependsOn: [photoId] },
      remove: { payload, dependsOn: [] },
    }[expected],
  ]);
});

const uploadWire = {
  operationType: 'PHOTO_UPLOAD',
  objectType: 'Kvz',
  objectId: target.objectId,
  payload: {
    taskId: target.objectId,
    scope: { type: 'GENERAL' },
    comment: '',
    capturedAt: '2026-03-01T09:00:00.000Z',
    timeSource: 'CAMERA',
    gps: null,
    mime: 'image/jpeg',
    byteSize: 1,
    width: 1,
    height: 1,
    sha256: '0'.repeat(64),
    watermarkVersion: 0,
  },
} as const;
