import { expect, test, vi } from 'vitest';
import { takeShellPhoto } from './takeShellPhoto.ts';

const camera = vi.hoisted(() => ({ getPhoto: vi.fn() }));
vi.mock('@capacitor/core', () => ({ registerPlugin: () => camera }));

test('takeShellPhoto returns the photo from the shell as a file', async () => {
  vi.stubGlobal('fetch', async () => new Response(new Blob(['jpeg'], { type: 'image/jpeg' })));
  camera.getPhoto.mockResolvedValueOnce({ webPath: 'https://localhost/_file_/1.jpeg', format: 'jpeg' });
  const file = await takeShellPhoto('GALLERY');
  expect(camera.getPhoto).toHaveBeenCalledWith(expect.objectContaining({ source: 'PHOTOS' }));
  expect([file?.name, file?.type, await file?.text()]).toEqual(['photo.jpeg', 'image/jpeg', 'jpeg']);
});

test.each([
  ['the user cancels', new Error('User cancelled photos app'), null],
  [
    'the shell has no camera',
    Object.assign(new Error('"Camera" is missing'), { code: 'UNIMPLEMENTED' }),
    undefined,
  ],
])('takeShellPhoto returns no photo if %s', async (_name, failure, expected) => {
  camera.getPhoto.mockRejectedValueOnce(failure);
  expect(await takeShellPhoto('CAMERA')).toBe(expected);
});

test('takeShellPhoto throws if the camera fails', async () => {
  camera.getPhoto.mockRejectedValueOnce(new Error('Permission denied'));
  await expect(takeShellPhoto('CAMERA')).rejects.toThrow('Permission denied');
});
