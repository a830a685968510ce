import type { Locator, Page } from '@playwright/test';
import { type PdfPage, writePdf } from '../server/documents/writePdf.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findDraft } from '../server/records/findPlan.ts';
import { choose, expect, signIn, test } from './fixtures.ts';

// Wide enough to show the import beside the plan.
test.use({ viewport: { width: 1440, height: 900 } });

test('importing a PDF plan creates its objects, cables and a splice once each, with links to their places in the plan', {
  tag: '@documents',
}, async ({ page, browser, baseURL, server }) => {
  test.slow();
  const { store, testControls } = server;
  const project = findDemoRecord(store.records.projects, 'name', 'Erlengrund');
  testControls.limitAnalyses(500);
  await signIn(page, 'office');

  // The answer to the upload gets lost. The client must find the stored document.
  await page.goto(`/projects/${project.id}/documents`);
  await button(page, 'PDF hochladen').click();
  const dialog = page.getByRole('dialog');
  const file = { name: 'Erlengrund.pdf', mimeType: 'application/pdf', buffer: writePdf(planPages()) };
  expect(file.buffer.length).toBeGreaterThan(2 * 1024 * 1024);
  await dialog.getByLabel('PDF-Datei').setInputFiles(file);
  await dialog.getByLabel('Titel').fill('Faserkonzept Erlengrund');
  await dialog.getByLabel('Version').fill('A');
  testControls.injectFault({ method: 'POST', path: '/documents/upload$', what: { type: 'LOSE_ANSWER' } });
  await button(dialog, 'PDF hochladen').click();
  await expect(dialog).toBeHidden();
  expect(project.documents.size).toBe(1);

  // The connection breaks during the first download of the file.
  testControls.injectFault({ method: 'GET', path: '/file$', what: { type: 'HANG_UP' } });
  await page.getByRole('link', { name: 'Dokument öffnen' }).click();
  const viewer = page.getByRole('region', { name: 'PDF ansehen' });
  await button(viewer, 'Erneut versuchen').click();
  await expect(sheet(viewer, 1)).toBeVisible();
  await expect.poll(() => countInk(sheet(viewer, 1))).toBeGreaterThan(0);

  // From a region of the rotated page, the user enters a splice by hand.
  await viewer.getByLabel('Seite', { exact: true }).fill('2');
  await expect.poll(() => countInk(sheet(viewer, 2))).toBeGreaterThan(0);
  await button(viewer, 'Bereich auswählen').click();
  await drawRectangle(page, sheet(viewer, 2));
  await choose(page, 'Aktion für den Bereich', 'Vorläufigen Eintrag anlegen');
  await choose(page, 'Objekttyp', 'Spleißpaar');
  await choose(page, 'Planseite', 'Muffe');
  const read = [
    ['Bezeichnung der Planseite', 'M9'],
    ['Kabelbezeichnung', 'HK 9'],
    ['Quelltube Nummer', '1'],
    ['Zielkabel-Bezeichnung', 'VK 9'],
    ['Zieltube Nummer', '3'],
  ] as const;
  for (const [label, value] of read) await page.getByLabel(label, { exact: true }).fill(value);
  await button(page, 'Speichern').click();
  await expect.poll(() => project.importEntries.size).toBe(1);
  await expect(page.getByLabel('Objekttyp')).toHaveCount(0);

  // The scanned page must not be blank.
  await viewer.getByLabel('Seite', { exact: true }).fill('3');
  await expect.poll(() => countInk(sheet(viewer, 3))).toBeGreaterThan(0);

  // The results of the analysis are reviewed beside their place in the plan.
  await page.getByRole('tab', { name: 'Dokumentanalyse' }).click();
  await button(page, 'Dokument analysieren').click();
  await page.getByRole('button', { name: /^Muffe · M9|^M9/ }).click();
  await expect(viewer.locator('.pdf-region[aria-current]')).toBeVisible();

  // Two users review the import at the same time.
  const documentPath = new URL(page.url()).pathname;
  await page.getByRole('tab', { name: 'Faserkonzept importieren' }).click();
  await choose(page, 'Analyse auswählen', '1.0');
  await button(page, 'Import vorbereiten').click();
  await comment(page).fill('Mit dem Plan verglichen');
  await button(page, 'Sichere Objektvorschläge auswählen und bestätigen').click();
  await expect(page.getByText('ausgewählt 4 · blockiert 0')).toBeVisible();
  await item(page, 'KVz 301').click();
  await page.getByLabel('Adresse').fill('Lindenweg 4a');

  const colleague = await (await browser.newContext({ baseURL })).newPage();
  await signIn(colleague, 'office2');
  await colleague.goto(`${documentPath}?tab=import`);
  await button(colleague, 'Dokument öffnen').click();
  await comment(colleague).fill('Vor Ort gesehen');
  await item(colleague, 'Schacht · S40').click();
  await colleague.getByLabel('Adresse').fill('Uferweg 40b');
  await confirmItem(colleague);
  await confirmItem(page);

  await button(page, 'Verbindungen prüfen').click();
  for (const name of ['Kabel · HK 9', 'Kabel · VK 9', 'Spleißzuordnung · VK 9 · 3 → HK 9 · 1']) {
    await item(page, name).click();
    await confirmItem(page);
  }

  // The answer to the import itself gets lost.
  await button(page, 'Vorschau erstellen').click();
  // Each step starts at its top, however far the user had scrolled down in the previous step.
  await expect(page.getByText('Änderungen prüfen').and(page.locator(':focus'))).toBeVisible();
  await expect(page.getByText(/^Ausgewählt \d+ · blockiert 0/)).toBeInViewport();
  await button(page, 'Import bestätigen').last().click();
  await page.getByRole('checkbox', { name: /^Ich bestätige die Vorschau/ }).check();
  testControls.injectFault({ method: 'POST', path: '/apply$', what: { type: 'LOSE_ANSWER' } });
  await button(page, 'Bestätigten Import anwenden').click();
  await expect(page.getByText('Erstellt · Kabel')).toBeVisible();
  const { pops, schachts, muffen, kvz, cables } = project;
  expect([pops, schachts, muffen, kvz].map(({ size }) => size)).toEqual([1, 1, 1, 1]);
  expect([...cables.values()].map(({ cableDesignation }) => cableDesignation)).toEqual(['HK 9', 'VK 9']);
  expect(findDemoRecord(kvz, 'number', 'KVz 301').address).toBe('Lindenweg 4a');
  expect(findDemoRecord(schachts, 'number', 'S40').address).toBe('Uferweg 40b');

  // Imported objects and cables link to their place in the plan.
  const muffe = findDemoRecord(muffen, 'designation', 'M9');
  for (const [kind, name, { id }] of [
    ['muffen', 'M9', muffe],
    ['cables', 'VK 9', findDemoRecord(cables, 'cableDesignation', 'VK 9')],
  ] as const) {
    await page.goto(`/projects/${project.id}/${kind}/${id}`);
    await page.getByRole('link', { name: /^Im Faserkonzept anzeigen/ }).click();
    await expect(viewer.locator('.pdf-region[aria-current]')).toBeVisible();
    await expect(page.locator('.region-rows [aria-current] > b')).toContainText(name);
  }

  // The proposed splice is accepted and becomes part of the closure's draft.
  await page.goto(`/projects/${project.id}/planning`);
  await choose(page, 'Physischer Eigentümer', 'M9');
  await choose(page, 'Geprüfter Import', 'Faserkonzept Erlengrund');
  await comment(page).fill('Wie im Plan');
  await button(page, 'Planungsvorschau').click();
  await button(page, 'Vorschläge in den Entwurf übernehmen').click();
  await button(page, 'Prüfen und korrigieren').click();
  await button(page, 'Geprüften Vorschlag annehmen').click();
  await expect(page.getByRole('dialog')).toBeHidden();
  const [splice, ...others] = found(findDraft(project, muffe.id)).assignments;
  expect(others).toEqual([]);
  const tubes = [splice?.sourceTubeId, splice?.targetTubeId].map((id) => found(project.tubes.get(id ?? '')));
  expect(tubes.map(({ number }) => number)).toEqual([1, 3]);
  await page.goto(`/projects/${project.id}/muffen/${muffe.id}/splice-map?onlineDetails=1`);
  await expect(page.getByText('Entwurf · Revision 1')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'HK 9 · HK-Bd 1 → VK 9 · Bd 3' })).toBeVisible();
});

function comment(page: Page) {
  return page.getByLabel('Prüfkommentar / Begründung').first();
}

function item(page: Page, title: string) {
  return page.locator('.import-item').getByRole('button', { name: title });
}

async function confirmItem(page: Page) {
  const confirm = button(page, 'Geprüften Vorschlag bestätigen');
  await confirm.click();
  await expect(confirm).toBeHidden();
}

function button(place: Page | Locator, name: string) {
  return place.getByRole('button', { name, exact: true });
}

function sheet(viewer: Locator, number: number) {
  return viewer.getByRole('img', { name: `PDF-Seite ${number}` });
}

async function drawRectangle(page: Page, canvas: Locator) {
  const box = found(await canvas.boundingBox());
  await page.mouse.move(box.x + box.width * 0.3, box.y + box.height * 0.1);
  await page.mouse.down();
  await page.mouse.move(box.x + box.width * 0.6, box.y + box.height * 0.3, { steps: 4 });
  await page.mouse.up();
}

/** Counts the dark pixels of a page, to tell it from a blank one. */
function countInk(canvas: Locator): Promise<number> {
  return canvas.evaluate((element) => {
    if (!(element instanceof HTMLCanvasElement) || element.width === 0) return 0;
    const pixels = element.getContext('2d')?.getImageData(0, 0, element.width, element.height).data ?? [];
    return pixels.filter((value, index) => index % 4 === 0 && value < 128).length;
  });
}

/** An upright page, a rotated page, and an A3 sheet scanned at 300 dpi. */
function planPages(): readonly PdfPage[] {
  const objects = [
    'PoP Nord, Nordring 1',
    'Schacht S40, Uferweg 40',
    'Muffe M9, Schacht S40',
    'KVz 301, Lindenweg 4',
    'Kabel HK 9, 96F, PoP Nord – M9',
    'Kabel VK 9, 96F, M9 – KVz 301',
  ];
  const [columns, rows] = [3508, 4961];
  const pixels = new Uint8Array(columns * rows).fill(255);
  // Noise can't be compressed, which makes the file large.
  let noise = 1;
  for (let index = 0; index < 2_500_000; index++) {
    noise = (noise * 48271) % 2147483647;
    pixels[index] = noise;
  }
  return [
    { width: 595, height: 842, lines: objects.map((text, row) => ({ text, x: 60, y: 80 + row * 40 })) },
    {
      ...{ width: 595, height: 842, rotation: 90 },
      lines: [{ text: 'M9: HK 9 Bd 1 auf VK 9 Bd 3', x: 60, y: 200 }],
    },
    {
      ...{ width: 842, height: 1191, lines: [] },
      images: [{ x: 0, y: 0, width: 842, height: 1191, columns, rows, pixels }],
    },
  ];
}
