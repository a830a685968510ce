import { expect, test } from 'vitest';
import { DEFAULT_PHOTO_CAPTION, DEFAULT_PHOTO_POLICY } from '../core/contracts/photos.ts';
import { chooseCaption, choosePhotoPolicy } from './photoSettings.ts';

const caption = (revision: number, company: string) => ({ ...DEFAULT_PHOTO_CAPTION, revision, company });

test('takes each limit from the server, otherwise from the package, otherwise the default', () => {
  const policy = choosePhotoPolicy(
    { longSide: 1200, quality: 0.8 },
    { quality: 0.9, caption: caption(1, 'a') },
  );
  expect(policy).toEqual({ ...DEFAULT_PHOTO_POLICY, longSide: 1200, quality: 0.9 });
  expect(choosePhotoPolicy(null, undefined)).toEqual(DEFAULT_PHOTO_POLICY);
});

test.each([
  ['the newest caption', [caption(2, 'a'), caption(3, 'b')], 'b'],
  ['the first of several equally new captions', [caption(2, 'a'), caption(2, 'b')], 'a'],
  ['the default caption if no valid one is newer', [undefined, null, { revision: 9 }, caption(0, 'a')], ''],
])('chooses %s', (_name, candidates, company) => {
  expect(chooseCaption(candidates).company).toBe(company);
});
