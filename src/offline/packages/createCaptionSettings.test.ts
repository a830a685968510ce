import { expect, test } from 'vitest';
import { DEFAULT_PHOTO_CAPTION, type PhotoCaption } from '../../core/contracts/photos.ts';
import { createCaptionSettings } from './createCaptionSettings.ts';

test('the device keeps the newest caption, whatever order the answers come in', async () => {
  const device = openDevice();
  await Promise.all([5, 4, 6, 6].map((revision) => device.store('ann', revision)));
  expect(device.captions).toEqual([5, 6]);
});

test('nothing is stored in a vault that is closed or has changed hands', async () => {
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

test('a failed store is told to its caller and doesn’t hold up the next one', async () => {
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

test('the settings come whole, but not with a caption that isn’t one', async () => {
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
