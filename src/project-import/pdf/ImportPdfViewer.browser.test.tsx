import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { ImportPdfViewer } from './ImportPdfViewer.tsx';
import type { PdfFocusTarget } from './PdfFocusTarget.ts';
import { forgetSourcePdf } from './sourcePdf.ts';

// An upright page, and one rotated by 90°. The file needs no table of its objects: the renderer finds them by
// itself.
const plan = [
  '%PDF-1.7',
  '1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj',
  '2 0 obj<</Type/Pages/Count 2/Kids[3 0 R 4 0 R]>>endobj',
  '3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]>>endobj',
  '4 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]/Rotate 90>>endobj',
  'trailer<</Root 1 0 R>>',
].join('\n');
const answerFile = vi.fn<() => Response>();
const corner: PdfFocusTarget = { page: 2, region: { x: 0, y: 0, width: 100, height: 40 }, label: 'S-1' };

beforeEach(() => {
  answerFile.mockReset().mockImplementation(() => new Response(plan));
  const fetchOutside = window.fetch;
  const fetch = vi
    .spyOn(window, 'fetch')
    .mockImplementation(async (url, init) =>
      String(url).endsWith('/api/project-imports/I/source-pdf') ? answerFile() : fetchOutside(url, init),
    );
  onTestFinished(() => fetch.mockRestore());
});
afterEach(forgetSourcePdf);

const press = (name: string) => userEvent.click(page.getByRole('button', { name }));

/** Returns the position of the highlight on the page: left, top, width, height. */
function framePlace(): readonly number[] {
  const frame = page.getByRole('img', { name: 'S-1' }).element();
  const sheet = frame.parentElement?.getBoundingClientRect();
  const { left, top, width, height } = frame.getBoundingClientRect();
  return [left - (sheet?.left ?? 0), top - (sheet?.top ?? 0), width, height].map(Math.round);
}

test('keeps the highlight on the same detail when the user rotates a page that is already rotated', async () => {
  renderForTest(<ImportPdfViewer sessionId="I" focusTarget={corner} />);
  await expect.element(page.getByRole('img', { name: 'S-1' })).toBeVisible();
  // The page is 600 by 450 pixels. Its lower left corner is shown at the upper left, after a rotation at the upper
  // right.
  expect(framePlace()).toEqual([0, 0, 42, 87]);
  await press('Drehen');
  await expect.poll(framePlace).toEqual([369, 0, 87, 42]);

  await press('Vorherige Seite');
  await expect.element(page.getByText('Seite 1 / 2')).toBeVisible();
  await expect.element(page.getByRole('img', { name: 'S-1' })).not.toBeInTheDocument();
});

test.each([
  ['failed', () => new Response('', { status: 502 })],
  ['returned the page of a gateway', () => new Response('<html>502 Bad Gateway</html>')],
])('retries a download that %s, and fetches the file only once for all viewers', async (_, answer) => {
  answerFile.mockImplementationOnce(answer);
  const show = renderForTest(<ImportPdfViewer sessionId="I" />);
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Original-PDF konnte nicht geladen werden.');
  await press('Erneut versuchen');
  await expect.element(page.getByText('Seite 1 / 2')).toBeVisible();
  show(<ImportPdfViewer key="another" sessionId="I" focusTarget={{ page: 7, label: 'Plan' }} />);
  await expect.element(page.getByText('Seite 2 / 2')).toBeVisible();
  expect(answerFile).toHaveBeenCalledTimes(2);
});

test('limits the zoom', async () => {
  renderForTest(<ImportPdfViewer sessionId="I" />);
  for (const percent of [55, 35, 35]) {
    await press('Verkleinern');
    await expect.element(page.getByText(`${percent}%`)).toBeVisible();
  }
  for (let times = 0; times < 12; times += 1) await press('Vergrößern');
  await expect.element(page.getByText('250%')).toBeVisible();
});
