import { Capacitor } from '@capacitor/core';

/** Whether the page runs inside an installed shell instead of a browser. */
export function isNativeShell(): boolean {
  return Capacitor.isNativePlatform();
}

export function isAndroidShell(): boolean {
  try {
    return isNativeShell() && Capacitor.getPlatform() === 'android';
  } catch {
    return false; // A shell that can't report its platform has no Android services either.
  }
}
