import { DEFAULT_PHOTO_CAPTION, DEFAULT_PHOTO_POLICY } from '../../src/core/contracts/photos.ts';
import type { OfflineLayer, OperationPatch } from '../../src/offline/offlineTypes.ts';
import { CREW } from '../../src/offline/testing/createTestServer.ts';
import { processPhoto } from '../../src/photos/processPhoto.ts';
import { drawCabinet } from './drawCabinet.ts';
import { context, target } from './fakeServer.ts';

const states: OperationPatch[] = [
  {},
  { syncStatus: 'RETRYABLE_ERROR', lastError: 'PHOTO_DRIVE_UNAVAILABLE', retryCount: 2 },
  { syncStatus: 'REJECTED', lastError: 'PHOTO_SCOPE_INVALID', retryCount: 1 },
];

/** Puts a photo of each kind of state into the queue. */
export async function queuePhotos(layer: OfflineLayer): Promise<void> {
  for (const [index, state] of states.entries()) {
    const { wire, attachment } = await processPhoto(await drawCabinet(index + 3, 2000, 1500), {
      ...target,
      source: 'CAMERA',
      userId: CREW.id,
      label: context.label,
      caption: { ...DEFAULT_PHOTO_CAPTION, company: 'Glasfaser Nord GmbH' },
      scope: context.scopes[index]?.scope ?? { type: 'GENERAL' },
      comment: index === 0 ? 'Kabel eingeführt, Zugentlastung fest' : '',
      gps: null,
      watermark: true,
      policy: DEFAULT_PHOTO_POLICY,
      language: 'de',
      unavailableLabel: 'Standort nicht verfügbar',
      approximateLabel: 'Ungenaue Position',
    });
    await layer.enqueueOperation(wire, [], attachment);
    await layer.patchOperation(wire.operationId, state);
  }
}
