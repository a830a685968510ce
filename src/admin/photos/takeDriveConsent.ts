import { CloudDrive, DRIVE_PATHS } from '../../core/contracts/photoStorage.ts';

/** The answer of a drive's consent page: a code to complete the connection, or an error. */
export interface ReturnedConsent {
  readonly drive: CloudDrive;
  readonly code: string | null;
  readonly state: string | null;
  readonly error: string | null;
}

/** Reads a consent from the fragment of an address. Returns undefined if the fragment contains something else. */
export function readDriveConsent(fragment: string): ReturnedConsent | undefined {
  const pairs = new URLSearchParams(fragment.replace(/^#/, ''));
  const drive = CloudDrive.options.find((option) => DRIVE_PATHS[option] === pairs.get('oauthProvider'));
  return drive && { drive, code: pairs.get('code'), state: pairs.get('state'), error: pairs.get('error') };
}

let takenFragment = '';

/** Returns the consent in the current address, but only once. Removes it from the address before it is used. */
export function takeDriveConsent(): ReturnedConsent | undefined {
  const { hash } = window.location;
  const returned = hash === takenFragment ? undefined : readDriveConsent(hash);
  if (!returned) return undefined;
  takenFragment = hash;
  try {
    window.history.replaceState(window.history.state, '', '/settings?tab=company');
  } catch {
    // The browser may refuse. The consent isn't used twice anyway, since the fragment is remembered.
  }
  return returned;
}
