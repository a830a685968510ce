import { registerPlugin } from '@capacitor/core';

interface CameraPlugin {
  getPhoto(options: {
    readonly source: 'CAMERA' | 'PHOTOS';
    readonly resultType: 'uri';
    readonly quality: number;
  }): Promise<{ readonly webPath?: string; readonly format: string }>;
}

const Camera = registerPlugin<CameraPlugin>('Camera');

/**
 * Gets a photo from the camera or gallery of the Android shell. Returns null if the user cancelled, and undefined
 * if the shell can't provide photos. Throws if the camera fails.
 */
export async function takeShellPhoto(source: 'CAMERA' | 'GALLERY'): Promise<File | null | undefined> {
  try {
    const photo = await Camera.getPhoto({
      source: source === 'CAMERA' ? 'CAMERA' : 'PHOTOS',
      resultType: 'uri',
      quality: 100,
    });
    if (photo.webPath === undefined) return undefined;
    const picture = await (await fetch(photo.webPath)).blob();
    return new File([picture], `photo.${photo.format}`, { type: picture.type });
  } catch (error) {
    if (isCancelled(error)) return null;
    if (isUnavailable(error)) return undefined;
    throw error;
  }
}

/** Whether the user cancelled, which the shell only reports in the text of its error. */
function isCancelled(error: unknown): boolean {
  return error instanceof Error && /cancel/i.test(error.message);
}

function isUnavailable(error: unknown): boolean {
  const code = error instanceof Error && 'code' in error ? error.code : undefined;
  return code === 'UNIMPLEMENTED' || code === 'UNAVAILABLE';
}
