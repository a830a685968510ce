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
 * Asks the Android shell for a picture. Null when the user thought better of it, undefined when the shell has none to
 * offer; fails when its camera does.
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

/** The shell tells a cancelled choice only by its message. */
function isCancelled(error: unknown): boolean {
  return error instanceof Error && /cancel/i.test(error.message);
}

function isUnavailable(error: unknown): boolean {
  const code = error instanceof Error && 'code' in error ? error.code : undefined;
  return code === 'UNIMPLEMENTED' || code === 'UNAVAILABLE';
}
