import type { PhotoBudgetCheck, PhotoBudgetRequest, StorageService, VaultKind } from '../offlineTypes.ts';

const MIB = 1024 * 1024;

/** Budget for one user's packages, queue and small records; also the maximum size of each of these records. */
export const VAULT_DATA_QUOTA_BYTES = 50 * MIB;
/** The part available to packages. The rest is reserved for the crew's entries. */
export const PACKAGE_QUOTA_BYTES = 42 * MIB;
export const PHOTO_QUOTA_BYTES = 250 * MIB;
export const PHOTO_RECORD_MAX_BYTES = 20 * MIB;
export const QUEUE_LIMIT = 5000;

const LOW_SPACE_RATIO = 0.8;
const BROWSER_USAGE_RATIO = 0.85;
const BROWSER_MIN_FREE_BYTES = 20 * MIB;

/** Bytes used by one user's records. */
export interface StoredBytes {
  readonly packages: number;
  /** Everything except packages and photos. */
  readonly otherData: number;
  readonly photos: number;
}

/** Whether a user's records may grow by this amount. A write that doesn't grow its record always fits. */
export function hasRoom(kind: VaultKind, growth: number, stored: StoredBytes): boolean {
  if (growth <= 0) return true;
  if (kind === 'photo' || kind === 'photoThumb') return stored.photos + growth <= PHOTO_QUOTA_BYTES;
  if (kind === 'package') {
    const packages = stored.packages + growth;
    return packages <= PACKAGE_QUOTA_BYTES && packages + stored.otherData <= VAULT_DATA_QUOTA_BYTES;
  }
  // Packages never take space from the crew's entries, even if an older build let them exceed their own budget.
  const packages = Math.min(stored.packages, PACKAGE_QUOTA_BYTES);
  return packages + stored.otherData + growth <= VAULT_DATA_QUOTA_BYTES;
}

/** Checks whether a photo fits both the photo budget and the browser's quota. */
export async function checkPhotoBudget(
  { appPhotoBytes, requiredBytes = 0, photoBudgetBytes = PHOTO_QUOTA_BYTES, storageApi }: PhotoBudgetRequest,
  storageManager?: StorageService,
): Promise<PhotoBudgetCheck> {
  const service = storageApi ?? storageManager;
  const required = Math.max(0, requiredBytes);
  const used = Math.max(0, appPhotoBytes);
  const [estimate, persisted] = await Promise.all([
    service?.estimate?.().catch(() => undefined), // Without an estimate only the photo budget counts.
    service?.persisted?.().catch(() => undefined),
  ]);
  const browser = readEstimate(estimate);

  const isOverBudget = used + required > photoBudgetBytes;
  const isBrowserLow =
    browser !== undefined &&
    (browser.usage + required > BROWSER_USAGE_RATIO * browser.quota ||
      browser.quota - (browser.usage + required) < BROWSER_MIN_FREE_BYTES);
  const canStore = !isOverBudget && !isBrowserLow;
  return {
    supported: browser !== undefined,
    ...(persisted !== undefined && { persisted }),
    ...(browser && {
      quotaBytes: browser.quota,
      usageBytes: browser.usage,
      availableBytes: Math.max(0, browser.quota - browser.usage),
    }),
    appPhotoBytes: used,
    photoBudgetBytes,
    remainingPhotoBudgetBytes: Math.max(0, photoBudgetBytes - used),
    lowSpace:
      !canStore ||
      (used + required) / photoBudgetBytes >= LOW_SPACE_RATIO ||
      (browser !== undefined && (browser.usage + required) / browser.quota >= LOW_SPACE_RATIO),
    canStore,
    reason: isOverBudget ? 'OFFLINE_QUOTA' : isBrowserLow ? 'BROWSER_QUOTA_LOW' : 'OK',
  };
}

export function readEstimate(estimate: StorageEstimate | undefined) {
  const { quota, usage } = estimate ?? {};
  if (quota === undefined || !Number.isFinite(quota) || quota <= 0) return undefined;
  return { quota, usage: usage !== undefined && Number.isFinite(usage) ? usage : 0 };
}
