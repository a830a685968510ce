import { expect, test } from 'vitest';
import { readDriveConsent } from './takeDriveConsent.ts';

test.each([
  [
    '#oauthProvider=google-drive&code=4%2F0A+b&state=s1',
    { drive: 'GOOGLE_DRIVE', code: '4/0A b', state: 's1', error: null },
  ],
  [
    '#oauthProvider=onedrive&error=access_denied',
    { drive: 'ONEDRIVE', code: null, state: null, error: 'access_denied' },
  ],
  ['#oauthProvider=elsewhere&code=1&state=2', undefined],
  ['#top', undefined],
  ['', undefined],
])('returns a drive’s consent only if the fragment contains one: “%s”', (fragment, consent) => {
  expect(readDriveConsent(fragment)).toEqual(consent);
});
