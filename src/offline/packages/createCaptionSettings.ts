import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { PhotoCaption } from '../../core/contracts/photos.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { createMutex } from '../createMutex.ts';
import type { OfflineWindow, PreparationOperations, VaultOperations } from '../offlineTypes.ts';

interface Dependencies {
  readonly access: Pick<VaultOperations, 'getVaultUserId'>;
  readonly vault: Pick<VaultOperations, 'readVaultRecord' | 'putRecord'>;
  readonly server: Pick<OfflineWindow['server'], 'apiFetch'>;
}

const PhotoSettings = lazySchema(() => z.looseObject({ caption: PhotoCaption }));

/** Stores the company's photo caption on the device, so that photos taken offline carry the current one. */
export function createCaptionSettings({
  access,
  vault,
  server,
}: Dependencies): Pick<PreparationOperations, 'storeCaptionSettings' | 'fetchPhotoSettings'> {
  const runExclusive = createMutex();

  // Serialized, so that a late answer with an older caption finds the newer one and doesn't overwrite it.
  function storeCaptionSettings(userId: string, caption: PhotoCaption): Promise<void> {
    return runExclusive(async () => {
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
      const request = { timeoutMs: REQUEST_TIMEOUT_MS };
      const settings = readAnswer(PhotoSettings, await server.apiFetch(apiPath`/photos/settings`, request));
      await storeCaptionSettings(userId, settings.caption);
      return settings;
    },
  };
}
