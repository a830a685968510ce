import { beforeEach, expect, test, vi } from 'vitest';
import { checkAndroidUpdate } from './checkAndroidUpdate.ts';

const shell = vi.hoisted(() => ({ platform: 'android', getInfo: vi.fn() }));
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => shell.platform !== 'web', getPlatform: () => shell.platform },
  registerPlugin: () => shell,
}));

const offer = {
  versionCode: 105,
  versionName: ' 1.5.0 ',
  apkUrl: 'https://updates.example/app.apk',
  forceUpdate: 1,
  releaseNotes: null,
};
const fetch = vi.fn();

beforeEach(() => {
  shell.platform = 'android';
  shell.getInfo.mockResolvedValue({ build: '104', version: '' });
  fetch.mockReset().mockImplementation(async () => Response.json(offer));
  vi.stubGlobal('fetch', fetch);
});

test('returns the newer build that the server offers', async () => {
  expect(await checkAndroidUpdate()).toEqual({
    localVersionCode: 104,
    localVersionName: '0.0.0',
    remote: { ...offer, versionName: '1.5.0', forceUpdate: true, releaseNotes: '' },
  });
  expect(fetch.mock.lastCall?.[1]).not.toHaveProperty('headers');
});

test.each([
  ['is installed already', { versionCode: 104 }],
  ['has its version code in a string', { versionCode: '105' }],
  ['has a fractional version code', { versionCode: 105.5 }],
  ['has no version name', { versionName: ' ' }],
  ['isn’t served over HTTPS', { apkUrl: 'http://updates.example/app.apk' }],
])('offers no package that %s', async (_name, change) => {
  fetch.mockImplementation(async () => Response.json({ ...offer, ...change }));
  expect(await checkAndroidUpdate()).toBeUndefined();
  expect(fetch).toHaveBeenCalledOnce();
});

test.each([
  ['in a browser', () => Object.assign(shell, { platform: 'web' })],
  ['without a network', () => vi.stubGlobal('navigator', { onLine: false })],
  [
    'for an installed build without a number',
    () => shell.getInfo.mockResolvedValue({ build: '', version: '1' }),
  ],
  ['for an installed build 0', () => shell.getInfo.mockResolvedValue({ build: '0', version: '1' })],
  ['if the shell doesn’t report its build', () => shell.getInfo.mockRejectedValue(new Error('No plugin'))],
])('doesn’t ask the server for an update %s', async (_name, arrange) => {
  arrange();
  expect(await checkAndroidUpdate()).toBeUndefined();
  expect(fetch).not.toHaveBeenCalled();
});

test('offers no update after an error, an HTML page or a timeout', async () => {
  fetch.mockImplementationOnce(async () => Response.json(offer, { status: 502 }));
  expect(await checkAndroidUpdate()).toBeUndefined();
  fetch.mockImplementationOnce(async () => new Response('<html>'));
  expect(await checkAndroidUpdate()).toBeUndefined();
  fetch.mockImplementationOnce(
    (_url, { signal }) =>
      new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason))),
  );
  expect(await checkAndroidUpdate(10)).toBeUndefined();
});
