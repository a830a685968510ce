import { expect, test, vi } from 'vitest';
import type { AndroidUpdate } from './checkAndroidUpdate.ts';
import { createAppUpdate, isOfferShown, type UpdateState } from './createAppUpdate.ts';

function makeUpdate(versionCode: number, forceUpdate = false): AndroidUpdate {
  const remote = {
    versionCode,
    forceUpdate,
    versionName: '1.5.0',
    apkUrl: 'https://updates.example',
    releaseNotes: '',
  };
  return { localVersionCode: 104, localVersionName: '1.4.0', remote };
}

const offered: UpdateState = { update: makeUpdate(105), canInstall: true, hasFailed: false };
const progress = { progress: 0, downloadedBytes: 0, totalBytes: 0 };

test.each<[string, Partial<UpdateState>, boolean, boolean]>([
  ['without an offer', { update: undefined }, false, false],
  ['for a new offer', {}, false, true],
  ['for a postponed offer', { postponedCode: 105 }, false, false],
  ['for a newer build than the postponed one', { postponedCode: 104 }, false, true],
  [
    'for a forced update in spite of a postponement',
    { update: makeUpdate(105, true), postponedCode: 105 },
    false,
    true,
  ],
  ['over unsaved input', { update: makeUpdate(105, true) }, true, false],
  ['over unsaved input during the download', { progress }, true, true],
])('decides whether to show the dialog: %s', (_name, change, hasUnsavedInput, expected) => {
  expect(isOfferShown({ ...offered, ...change }, hasUnsavedInput)).toBe(expected);
});

async function startWithOffer() {
  let resume = () => {};
  const shell = {
    checkAndroidUpdate: vi.fn(async (): Promise<AndroidUpdate | undefined> => makeUpdate(105)),
    checkInstallPermission: vi.fn(async () => true),
    downloadAndInstallApk: vi.fn(async () => {}),
    showInstallPermissionSettings: vi.fn(async () => {}),
    watchAppResume: (onResume: () => void) => {
      resume = onResume;
      return () => {};
    },
  };
  const appUpdate = createAppUpdate(shell);
  appUpdate.start();
  await expect.poll(() => appUpdate.get().update).toBeDefined();
  return { shell, appUpdate, resume: () => resume() };
}

test('keeps the offer and the failed download on screen when an earlier check ends without an offer', async () => {
  const { shell, appUpdate, resume } = await startWithOffer();
  let endCheck = () => {};
  shell.checkAndroidUpdate.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        endCheck = () => resolve(undefined);
      }),
  );
  resume();
  shell.downloadAndInstallApk.mockRejectedValueOnce(new Error('Connection reset'));
  await appUpdate.install();
  endCheck();
  await new Promise((resolve) => setTimeout(resolve));
  expect(appUpdate.get()).toMatchObject({ update: makeUpdate(105), hasFailed: true, progress: undefined });
});

test('reports a missing permission to install as such, not as a failed download', async () => {
  const { shell, appUpdate } = await startWithOffer();
  shell.downloadAndInstallApk.mockRejectedValueOnce('INSTALL_PERMISSION_REQUIRED: settings');
  await appUpdate.install();
  expect(appUpdate.get()).toMatchObject({ canInstall: false, hasFailed: false, progress: undefined });
});

test('downloads the package once if the button is clicked twice', async () => {
  const { shell, appUpdate } = await startWithOffer();
  await Promise.all([appUpdate.install(), appUpdate.install()]);
  expect(shell.downloadAndInstallApk).toHaveBeenCalledOnce();
});
