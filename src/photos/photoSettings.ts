import type { OfflinePackage } from '../core/contracts/offlinePackage.ts';
import {
  DEFAULT_PHOTO_CAPTION,
  DEFAULT_PHOTO_POLICY,
  PhotoCaption,
  PhotoPolicy,
} from '../core/contracts/photos.ts';

/** The photo limits and the company's caption in an offline package. */
export type PackagePhotoPolicy = OfflinePackage['photoPolicy'];

/** Chooses each limit from the server's answer, otherwise from the package, otherwise the default. */
export function choosePhotoPolicy(packagePolicy: PackagePhotoPolicy, settings: unknown): PhotoPolicy {
  return { ...DEFAULT_PHOTO_POLICY, ...readPolicy(packagePolicy), ...readPolicy(settings) };
}

function readPolicy(value: unknown): Partial<PhotoPolicy> {
  const policy = PhotoPolicy.partial().safeParse(value).data ?? {};
  return Object.fromEntries(Object.entries(policy).filter(([, member]) => member !== undefined));
}

/**
 * Returns the newest caption, or the first of several equally new ones. The default is used unless a valid caption
 * has a higher revision.
 */
export function chooseCaption(candidates: readonly unknown[]): PhotoCaption {
  return candidates
    .flatMap((candidate) => PhotoCaption.safeParse(candidate).data ?? [])
    .reduce((chosen, next) => (next.revision > chosen.revision ? next : chosen), DEFAULT_PHOTO_CAPTION);
}
