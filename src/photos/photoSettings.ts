import type { OfflinePackage } from '../core/contracts/offlinePackage.ts';
import {
  DEFAULT_PHOTO_CAPTION,
  DEFAULT_PHOTO_POLICY,
  PhotoCaption,
  PhotoPolicy,
} from '../core/contracts/photos.ts';

/** The limits for photos as an offline package names them, with the company's caption. */
export type PackagePhotoPolicy = OfflinePackage['photoPolicy'];

/** The limits that hold: each from the server's answer, else from the package, else the usual one. */
export function choosePhotoPolicy(packagePolicy: PackagePhotoPolicy, settings: unknown): PhotoPolicy {
  return { ...DEFAULT_PHOTO_POLICY, ...readPolicy(packagePolicy), ...readPolicy(settings) };
}

function readPolicy(value: unknown): Partial<PhotoPolicy> {
  const policy = PhotoPolicy.partial().safeParse(value).data ?? {};
  return Object.fromEntries(Object.entries(policy).filter(([, member]) => member !== undefined));
}

/** The newest caption; of equally new ones the first. */
export function chooseCaption(candidates: readonly unknown[]): PhotoCaption {
  return candidates
    .flatMap((candidate) => PhotoCaption.safeParse(candidate).data ?? [])
    .reduce((chosen, next) => (next.revision > chosen.revision ? next : chosen), DEFAULT_PHOTO_CAPTION);
}
