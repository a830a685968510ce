import { expect, test } from 'vitest';
import type { PhotoBudgetRequest, VaultKind } from '../offlineTypes.ts';
import { checkPhotoBudget, hasRoom } from './vaultSpace.ts';

const MIB = 1024 * 1024;

test.each<
  [
    kind: VaultKind,
    growth: number,
    stored: { packages?: number; otherData?: number; photos?: number },
    fits: boolean,
  ]
>([
  ['operation', 8, { packages: 42 }, true],
  ['operation', 9, { packages: 42 }, false],
  ['operation', 1, { packages: 49.9 }, true],
  ['package', 2, { packages: 40 }, true],
  ['package', 3, { packages: 40 }, false],
  ['package', 5, { packages: 30, otherData: 16 }, false],
  ['package', 0, { packages: 49 }, true],
  ['photo', 10, { photos: 240 }, true],
  ['photoThumb', 11, { photos: 240 }, false],
])('decides whether a %s record may grow by %d MiB beside %o MiB', (kind, growth, stored, fits) => {
  const { packages = 0, otherData = 0, photos = 0 } = stored;
  const bytes = { packages: packages * MIB, otherData: otherData * MIB, photos: photos * MIB };
  expect(hasRoom(kind, growth * MIB, bytes)).toBe(fits);
});

test.each<
  [
    request: Omit<PhotoBudgetRequest, 'storageApi'>,
    browser: [quota: number, usage: number] | undefined,
    result: object,
  ]
>([
  [
    { appPhotoBytes: 190, requiredBytes: 10 },
    undefined,
    { supported: false, canStore: true, lowSpace: true, reason: 'OK' },
  ],
  [
    { appPhotoBytes: 200, requiredBytes: 60 },
    undefined,
    { canStore: false, lowSpace: true, reason: 'OFFLINE_QUOTA' },
  ],
  [{ appPhotoBytes: 0, requiredBytes: 10 }, [100, 70], { supported: true, canStore: true, lowSpace: true }],
  [{ appPhotoBytes: 0, requiredBytes: 20 }, [100, 70], { canStore: false, reason: 'BROWSER_QUOTA_LOW' }],
  [{ appPhotoBytes: 0, requiredBytes: 1 }, [1000, 10], { canStore: true, lowSpace: false, reason: 'OK' }],
])(
  'checks the photo budget for %o with the browser’s quota and usage %o',
  async (request, browser, result) => {
    const scaled = Object.fromEntries(Object.entries(request).map(([name, value]) => [name, value * MIB]));
    const [quota, usage] = browser?.map((value) => value * MIB) ?? [];
    const storageApi = { ...(browser && { estimate: async () => ({ quota, usage }) }) };
    expect(await checkPhotoBudget({ appPhotoBytes: 0, ...scaled, storageApi })).toMatchObject(result);
  },
);
