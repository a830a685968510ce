import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import type { PageRegion } from './PageRegion.ts';
import { PdfViewer } from './PdfViewer.tsx';

// A PDF with an upright page and one rotated by 90 degrees. The renderer doesn't need a cross-reference table.
const plan = [
  '%PDF-1.7',
  '1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj',
  '2 0 obj<</Type/Pages/Count 2/Kids[3 0 R 4 0 R]>>endobj',
  '3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]>>endobj',
  '4 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]/Rotate 90>>endobj',
  'trailer<</Root 1 0 R>>',
].join('\n');
const answerFile = vi.fn<() => Response>();
const props = {
  projectId: 'P',
  documentId: 'D',
  pageCount: 2,
  admin: true,
  regions: [],
  focusedRegion: null,
};
const region: PageRegion = { id: 'R', pageNumber: 1, x: 0.6, y: 0.7, width: 0.1, height: 0.02 };

beforeEach(() => {
  answerFile.mockImplementation(() => new Response(plan));
  const fetchOutside = window.fetch;
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(async (url, init) => {
    if (!String(url).endsWith('/api/projects/P/documents/D/file')) return fetchOutside(url, init);
    await wait(50); // The renderer misses errors that occur before it listens.
    return answerFile();
  });
  onTestFinished(() => fetch.mockRestore());
});
afterEach(() => localStorage.clear());

function area() {
  const element = document.querySelector<HTMLElement>('.pdf-area');
  if (!element) throw new Error('No viewer');
  return element;
}

async function waitUntilDrawn() {
  await expect.element(page.getByLabelText('PDF ansehen')).toHaveAttribute('aria-busy', 'false');
}

test('reports an area selected on a rotated page in fractions of the unrotated page, and marks it where it was drawn', async () => {
  const onSelect = vi.fn();
  const onPage = vi.fn();
  localStorage.setItem('nrv.pdfView.D', '{"page":2,"scale":0.5}');
  const show = renderForTest(<PdfViewer {...props} onSelect={onSelect} onPage={onPage} />);
  await waitUntilDrawn();
  expect(onPage.mock.calls).toEqual([[2]]);

  await userEvent.click(page.getByRole('button', { name: 'Bereich auswählen' }));
  // The rotated page measures 400 by 300 pixels. Its right edge on the display is the top of the unrotated page.
  drag('.pdf-paper', [360, 30], [500, 90]);
  await expect.poll(() => onSelect).toHaveBeenCalledOnce();
  const [drawn] = onSelect.mock.calls[0] ?? [];
  expect(drawn.pageNumber).toBe(2);
  expect([drawn.x, drawn.y, drawn.width, drawn.height].map((share) => share.toFixed(2))).toEqual([
    '0.10',
    '0.00',
    '0.20',
    '0.10',
  ]);
  await expect
    .element(page.getByRole('button', { name: 'Ansicht verschieben', pressed: true }))
    .toBeVisible();

  show(<PdfViewer {...props} regions={[{ id: 'R', ...drawn }]} />);
  const frame = page.getByRole('button', { name: 'Bereich R · Seite 2' });
  const place = () => {
    const { left, top, width, height } = frame.element().getBoundingClientRect();
    const paper = document.querySelector('.pdf-paper')?.getBoundingClientRect();
    return [left - (paper?.left ?? 0), top - (paper?.top ?? 0), width, height].map(Math.round);
  };
  await expect.element(frame).toBeVisible();
  expect(place()).toEqual([360, 30, 40, 60]);
  await userEvent.click(page.getByRole('button', { name: 'Drehen' }));
  await expect.poll(place).toEqual([210, 360, 60, 40]);
});

test('selects the visible part of a page by keyboard', async () => {
  const onSelect = vi.fn();
  localStorage.setItem('nrv.pdfView.D', '{"page":2,"scale":4.001}');
  renderForTest(<PdfViewer {...props} regions={[{ ...region, pageNumber: 2 }]} onSelect={onSelect} />);
  await waitUntilDrawn();
  page.getByRole('button', { name: 'Bereich auswählen' }).element().focus();
  await userEvent.keyboard('{Enter}');
  area().scrollTo(9999, 9999);
  area().focus();
  await userEvent.keyboard('{Tab}{Enter}');
  // The lower right corner of the rotated page is visible, which is the upper right one of the unrotated page.
  const [seen] = onSelect.mock.calls[0] ?? [];
  const { clientWidth, clientHeight } = area();
  expect(seen).toEqual({
    pageNumber: 2,
    x: expect.closeTo(1 - clientHeight / 2400, 1),
    y: expect.closeTo(0, 1),
    width: expect.closeTo(clientHeight / 2400, 1),
    height: expect.closeTo(clientWidth / 3200, 1),
  });
  expect(document.activeElement).toBe(area());
});

test('opens a region that is inside another one', async () => {
  const onRegion = vi.fn();
  const around = { ...region, id: 'T', x: 0.1, y: 0.1, width: 0.8, height: 0.8 };
  renderForTest(<PdfViewer {...props} initialPage={1} regions={[region, around]} onRegion={onRegion} />);
  await userEvent.click(page.getByRole('button', { name: 'Bereich R · Seite 1' }));
  expect(onRegion).toHaveBeenCalledWith(region);
});

test('centres a region each time it is focused, and keeps the centre of the view when zooming', async () => {
  localStorage.setItem('nrv.pdfView.D', '{"page":2,"scale":4}');
  const show = renderForTest(<PdfViewer {...props} regions={[region]} focusedRegion={{ ...region }} />);
  await waitUntilDrawn();
  const frame = page.getByRole('button', { name: 'Bereich R · Seite 1' });
  const distance = () => {
    const [inner, outer] = [frame.element().getBoundingClientRect(), area().getBoundingClientRect()];
    return Math.abs(inner.top + inner.height / 2 - outer.top - outer.height / 2);
  };
  expect(distance()).toBeLessThan(3);

  area().scrollTo(0, 0);
  await expect.poll(distance).toBeGreaterThan(1000);
  await userEvent.click(page.getByRole('button', { name: 'Vergrößern' }));
  await waitUntilDrawn();
  expect(distance()).toBeGreaterThan(1000);

  show(<PdfViewer {...props} regions={[region]} focusedRegion={{ ...region }} />);
  await expect.poll(distance).toBeLessThan(3);
});

test('stores no view while the viewer is hidden, and restores the scroll position when it is shown', async () => {
  const stored = () => JSON.parse(localStorage.getItem('nrv.pdfView.D') ?? '{}');
  localStorage.setItem('nrv.pdfView.D', '{"page":1,"scale":3,"left":200,"top":900}');
  const inPane = (display: string) => (
    <div style={{ display }}>
      <PdfViewer {...props} />
    </div>
  );
  const show = renderForTest(inPane('none'));
  await wait(500);
  expect(stored()).toEqual({ page: 1, scale: 3, left: 200, top: 900 });

  show(inPane('block'));
  await expect.poll(() => area().scrollTop).toBe(900);
  area().scrollTo(100, 700);
  await expect.poll(stored).toMatchObject({ scale: 3, left: 100, top: 700 });
  show(inPane('none'));
  await wait(500);
  show(<p>Elsewhere</p>);
  await expect.element(page.getByText('Elsewhere')).toBeInTheDocument();
  expect(stored()).toMatchObject({ scale: 3, left: 100, top: 700 });
});

test('loads the file again after an error', async () => {
  answerFile.mockImplementationOnce(() => new Response('', { status: 502 }));
  renderForTest(<PdfViewer {...props} />);
  await expect.element(page.getByRole('alert')).toHaveTextContent(/konnte nicht dargestellt werden/);
  await userEvent.click(page.getByRole('button', { name: 'Erneut versuchen' }));
  await waitUntilDrawn();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test.each([
  ['too large', '/Width 20000/Height 20000/BitsPerComponent 8/ColorSpace/DeviceGray'],
  ['corrupt', '/Width 60/Height 60/Filter/JPXDecode'],
])('says that an image is missing because it is %s, and offers the original file', async (_, described) => {
  const scan = [
    plan.replace('/Page/Parent', '/Page/Contents 5 0 R/Resources<</XObject<</I 6 0 R>>>>/Parent'),
    '5 0 obj<</Length 28>>stream\nq 600 0 0 800 0 0 cm /I Do Q\nendstream endobj',
    `6 0 obj<</Subtype/Image${described}/Length 4>>stream\nscan\nendstream endobj`,
  ].join('\n');
  answerFile.mockImplementation(() => new Response(scan));
  renderForTest(<PdfViewer {...props} initialPage={1} />);
  const note = page.getByText(/^Ein Bild auf dieser Seite .* fehlt/);
  await expect.element(note).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Original-PDF herunterladen' }).last()).toBeVisible();
  await userEvent.click(page.getByRole('button', { name: 'Weiter' }));
  await waitUntilDrawn();
  await expect.element(note).not.toBeInTheDocument();
});

function wait(milliseconds: number) {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

function drag(selector: string, from: readonly [number, number], to: readonly [number, number]) {
  const element = document.querySelector(selector);
  const { left = 0, top = 0 } = element?.getBoundingClientRect() ?? {};
  // Simulated pointers can't be captured.
  if (element) element.setPointerCapture = () => undefined;
  const send = (type: string, [x, y]: readonly [number, number]) =>
    element?.dispatchEvent(
      new PointerEvent(type, { bubbles: true, isPrimary: true, clientX: left + x, clientY: top + y }),
    );
  send('pointerdown', from);
  send('pointermove', to);
  send('pointerup', to);
}
