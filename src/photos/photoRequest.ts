import type { PhotoScope } from '../core/contracts/photos.ts';
import type { WorkObjectKind } from '../core/contracts/work.ts';
import type { PhotoScopeChoice } from '../core/contracts/workPhotos.ts';

export type PhotoSource = 'CAMERA' | 'GALLERY';

/** An image from the camera or the gallery. */
export interface PhotoSelection {
  readonly file: File;
  readonly source: PhotoSource;
  /**
   * When the camera returned the image. Absent for images from the gallery, and if the browser has opened a file
   * dialog instead of the camera.
   */
  readonly cameraAt?: string;
}

/** The work that a photo button belongs to: a complete scope, or only its type and checklist code. */
export type PhotoWork =
  { readonly scope: PhotoScope } | { readonly type: PhotoScope['type']; readonly code?: string };

export interface PhotoTarget {
  readonly projectId: string;
  readonly objectId: string;
  readonly kind: WorkObjectKind;
}

/** Sent by a photo button: asks the photo section of the object to continue with a picked image. */
export type PhotoRequest = PhotoTarget &
  PhotoWork & {
    readonly selection: PhotoSelection;
    /** Distinguishes two requests with otherwise equal content. */
    readonly key: string;
  };

declare global {
  interface WindowEventMap {
    'nrv:photo-add': CustomEvent<PhotoRequest>;
  }
}

export function selectPhoto(file: File, source: PhotoSource): PhotoSelection {
  // Only browsers that can open a camera have this property: those on phones and tablets.
  const isTaken = source === 'CAMERA' && 'capture' in HTMLInputElement.prototype;
  return isTaken ? { file, source, cameraAt: new Date().toISOString() } : { file, source };
}

/**
 * Returns the scope of the work. If only its type and code are known, the scope is among `choices`, or undefined if the
 * object has no such work.
 */
export function findRequestedScope(
  work: PhotoWork,
  choices: readonly PhotoScopeChoice[],
): PhotoScope | undefined {
  // Even if the office has replaced the splice plan since, the photo must not be lost.
  if ('scope' in work) return work.scope;
  const isMeant = ({ scope }: PhotoScopeChoice) =>
    scope.type === work.type && (!('code' in scope) || scope.code === work.code);
  return choices.find(isMeant)?.scope;
}
