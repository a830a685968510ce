import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { madeOnUse } from '../../core/contracts/madeOnUse.ts';
import { PhotoCaption } from '../../core/contracts/photos.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { createTurns } from '../createTurns.ts';
import type { OfflineWindow, PreparationOperations, VaultOperations } from '../offlineTypes.ts';

interface Surroundings {
  readonly access: Pick<VaultOperations, 'getVaultUserId'>;
  readonly vault: Pick<VaultOperations, 'readVaultRecord' | 'putRecord'>;
  readonly server: Pick<OfflineWindow['server'], 'apiFetch'>;
}

const PhotoSettings = madeOnUse(() => z.looseObject({ caption: PhotoCaption }));

/** Stores the company's photo caption on the device, so that photos taken offline carry the current one. */
export function createCaptionSettings({
  access,
  vault,
  server,
}: Surroundings): Pick<PreparationOperations, 'storeCaptionSettings' | 'fetchPhotoSettings'> {
  const inTurn = createTurns();

  // Serialized, so that a late answer with an older caption finds the newer one and doesn't overwrite it.
  function storeCaptionSettings(userId: string, caption: PhotoCaption): Promise<void> {
    return inTurn(async () => {
      if (access.getVaultUserId() !== userId) return;
      const stored = await vault.readVaultRecord('settings', 'photo-caption');
      const isNewer = stored === undefined || stored.revision < caption.revision;
      if (isNewer && access.getVaultUserId() === userId) {
        await vault.putRecord('settings', 'photo-caption', caption);
      }
    });
  }

  return {
    storeCaptionSettings,
    async fetchPhotoSettings(userId) {
      const request = { patienceMs: REQUEST_TIMEOUT_MS };
      const settings = readAnswer(PhotoSettings, await server.apiFetch(apiPath`/photos/settings`, request));
      await storeCaptionSettings(userId, settings.caption);
      return settings;
    },
  };
}
