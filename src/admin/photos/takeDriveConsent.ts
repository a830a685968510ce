import { CloudDrive, DRIVE_PATHS } from '../../core/contracts/photoStorage.ts';

/** With what a drive's owner comes back from the consent page: a code to complete the connection, or a reason. */
export interface ReturnedConsent {
  readonly drive: CloudDrive;
  readonly code: string | null;
  readonly state: string | null;
  readonly error: string | null;
}

/** Reads an address's fragment; none when it speaks of something else. */
export function readDriveConsent(fragment: string): ReturnedConsent | undefined {
  const pairs = new URLSearchParams(fragment.replace(/^#/, ''));
  const drive = CloudDrive.options.find((option) => DRIVE_PATHS[option] === pairs.get('oauthProvider'));
  return drive && { drive, code: pairs.get('code'), state: pairs.get('state'), error: pairs.get('error') };
}

let takenFragment = '';

/** Reads the consent in the window's address once, and takes it out of there before anything is done with it. */
export function takeDriveConsent(): ReturnedConsent | undefined {
  const { hash } = window.location;
  const returned = hash === takenFragment ? undefined : readDriveConsent(hash);
  if (!returned) return undefined;
  takenFragment = hash;
  try {
    window.history.replaceState(window.history.state, '', '/settings?tab=company');
  } catch {
    // A browser may refuse; the fragment is remembered all the same.
  }
  return returned;
}
