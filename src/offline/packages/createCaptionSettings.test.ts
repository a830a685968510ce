import { expect, test } from 'vitest';
import { DEFAULT_PHOTO_CAPTION, type PhotoCaption } from '../../core/contracts/photos.ts';
import { createCaptionSettings } from './createCaptionSettings.ts';

test('keeps the newest caption, whatever the order of the answers', async () => {
  const device = openDevice();
  await Promise.all([5, 4, 6, 6].map((revision) => device.store('ann', revision)));
  expect(device.captions).toEqual([5, 6]);
});

test('stores nothing if the vault is closed or has been opened for another user', async () => {
  const device = openDevice();
  device.userId = '';
  await device.store('ann', 1);
  device.userId = 'ann';
  device.afterRead = () => {
    device.userId = 'ben';
  };
  await device.store('ann', 2);
  expect(device.captions).toEqual([]);
});

test('a failed write rejects its own call, but doesn’t block the next one', async () => {
  const device = openDevice();
  device.afterRead = () => {
    throw new Error('OFFLINE_CORRUPT');
  };
  const failed = device.store('ann', 1);
  const next = device.store('ann', 2);
  await expect(failed).rejects.toThrow('OFFLINE_CORRUPT');
  await next;
  expect(device.captions).toEqual([2]);
});

test('returns all settings, and throws if the caption is invalid', async () => {
  const device = openDevice();
  device.answer = { caption: { ...DEFAULT_PHOTO_CAPTION, revision: 3 }, maxBytes: 7 };
  expect(await device.settings.fetchPhotoSettings('ann')).toEqual(device.answer);
  device.answer = { caption: { ...DEFAULT_PHOTO_CAPTION, revision: 4, enabled: 'ja' } };
  await expect(device.settings.fetchPhotoSettings('ann')).rejects.toThrow();
  expect(device.captions).toEqual([3]);
});

function openDevice() {
  let stored: PhotoCaption | undefined;
  const state = {
    userId: 'ann',
    captions: [] as number[],
    answer: {} as unknown,
    /** Called once, between reading and writing. */
    afterRead: (): void => undefined,
  };
  const settings = createCaptionSettings({
    access: { getVaultUserId: () => state.userId },
    vault: {
      readVaultRecord: async () => {
        const { afterRead } = state;
        state.afterRead = () => undefined;
        afterRead();
        // biome-ignore lint/suspicious/noExplicitAny: only captions are read here.
        return stored as any;
      },
      putRecord: async (_kind, _id, caption) => {
        stored = caption as PhotoCaption;
        state.captions.push(stored.revision);
      },
    },
    server: { apiFetch: async () => state.answer },
  });
  return Object.assign(state, {
    settings,
    store: (userId: string, revision: number) =>
      settings.storeCaptionSettings(userId, { ...DEFAULT_PHOTO_CAPTION, revision }),
  });
}
