import { expect, test } from 'vitest';
import type { QueuedOperation } from '../offline/offlineTypes.ts';
import { PROJECT_ID, testId, testOperation, USER_ID } from '../offline/testing/workFixtures.ts';
import { queuePhotoDelete } from './queuePhotoDelete.ts';

const target = { projectId: PROJECT_ID, objectId: testId('kvz'), kind: 'Kvz' } as const;

test.each<[string, Partial<QueuedOperation>, 'cancelled' | 'after it' | 'at once']>([
  ['never sent', {}, 'cancelled'],
  ['refused', { syncStatus: 'REJECTED', lastError: 'PHOTO_SCOPE_INVALID', retryCount: 1 }, 'cancelled'],
  ['in conflict', { syncStatus: 'CONFLICT', lastError: 'PHOTO_WORK_CHANGED', retryCount: 1 }, 'cancelled'],
  ['parked with its project', { syncStatus: 'CONFLICT', lastError: 'PROJECT_DELETED' }, 'after it'],
  ['tried before', { syncStatus: 'PENDING', retryCount: 1 }, 'after it'],
  ['being sent', { syncStatus: 'SYNCING' }, 'after it'],
  ['delivered', { syncStatus: 'SYNCED' }, 'at once'],
])('if the upload was %s, %s', async (_name, state, expected) => {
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
      cancelled: { cancelled: photoId },
      'after it': { payload, dependsOn: [photoId] },
      'at once': { payload, dependsOn: [] },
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
