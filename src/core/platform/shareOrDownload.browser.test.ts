import { expect, it, vi } from 'vitest';
import { shareOrDownload } from './shareOrDownload.ts';

const map = new Blob(['<kml/>'], { type: 'text/xml' });

it.each([
  ['accepts it', undefined, 'shared', 0],
  ['is closed by the user', new DOMException('', 'AbortError'), 'shared', 0],
  ['refuses it', new DOMException('', 'NotAllowedError'), 'downloaded', 1],
])('a file is only downloaded if it can’t be shared: the share sheet %s', async (...row) => {
  const [, refusal, outcome, downloads] = row;
  const share = vi.fn(() => (refusal ? Promise.reject(refusal) : Promise.resolve()));
  Object.assign(navigator, { canShare: () => true, share });
  const clicked = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  expect(await shareOrDownload(map, 'map.kml', 'Nord')).toBe(outcome);
  expect(share).toHaveBeenCalledWith({
    title: 'Nord',
    files: [expect.objectContaining({ name: 'map.kml' })],
  });
  expect(clicked).toHaveBeenCalledTimes(downloads);
  expect(document.querySelector('a[download]')).toBeNull();
});
