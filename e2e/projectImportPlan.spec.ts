/*
 * Covers the import of plans as PDF files. One test cancels an analysis that would not end by
 * itself and checks that the page can be used again for another file. The other takes a plan from
 * upload to project: it leaves and resumes the draft, looks at a finding in the PDF, and has a
 * colleague change the review in between, so that the browser works with an outdated state. Every
 * finding has to be dealt with before the result can be confirmed and the project created.
 */
import { endlessPdf } from '../server/documents/endlessPdf.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { TestClient } from '../server/TestClient.ts';
import { ImportSession } from '../src/core/contracts/projectImports.ts';
import { expect, signIn, test } from './fixtures.ts';

test('the analysis of a plan can be cancelled, and another plan analysed instead', {
  tag: '@project-import',
}, async ({ page, server }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const choose = page.locator('input[type=file]');
  await signIn(page, 'office');
  await page.getByRole('link', { name: 'Excel-Import' }).click();
  await button('PDF (.pdf)').click();
  // A document whose analysis doesn't finish leaves time for the click on cancel. With an ordinary
  // plan, the analysis could be over first.
  const endless = { name: 'Endlos.pdf', mimeType: 'application/pdf', buffer: endlessPdf() };
  await choose.setInputFiles(endless);
  await button('PDF analysieren & prüfen').click();
  // The disabled field shows that the analysis is running, so the cancellation really interrupts
  // something.
  await expect(choose).toBeDisabled();
  await button('Abbrechen').click();
  await expect(button('PDF analysieren & prüfen')).toBeEnabled();
  // Cancelling is not an error: the file stays selected, the analysis can be started again, and no
  // alert appears.
  await expect(page.getByText('Endlos.pdf')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);

  await choose.setInputFiles('samples/Faserkonzept-Erlenhof.pdf');
  await button('PDF analysieren & prüfen').click();
  await expect(page.getByRole('heading', { name: 'Erkannte Abweichungen' })).toBeVisible();
  const uploaded = [...server.store.records.imports.values()].map(({ source }) => source.fileName);
  // Checked after the second plan has been analysed, when the store has had time to receive an
  // import from the cancelled one.
  expect(uploaded).not.toContain('Endlos.pdf');
});

test('a PDF plan is reviewed next to its pages despite a colleague’s decision, and creates a project', {
  tag: '@project-import',
}, async ({ page, server }) => {
  test.slow();
  const { store } = server;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const finding = (label: string) =>
    page.getByRole('article').filter({ has: page.getByRole('heading', { name: label }) });
  await signIn(page, 'office');
  await page.getByRole('link', { name: 'Excel-Import' }).click();
  await button('PDF (.pdf)').click();
  await page.locator('input[type=file]').setInputFiles('samples/Faserkonzept-Erlenhof.pdf');
  await button('PDF analysieren & prüfen').click();
  await expect(page.getByRole('heading', { name: 'Erkannte Abweichungen' })).toBeVisible();
  // The id of the import is the last part of the address. It is used to recognise the resumed
  // draft and to reach the same import over HTTP.
  const sessionId = page.url().split('/').at(-1) ?? '';

  // Back leaves the import, which is then listed among the drafts.
  await page.goBack();
  await page.getByRole('link', { name: 'Excel-Import' }).click();
  await page
    .getByRole('listitem')
    .filter({ hasText: 'Faserkonzept-Erlenhof.pdf' })
    .getByRole('button', { name: 'Bearbeitung fortsetzen' })
    .click();
  await expect(page).toHaveURL(new RegExp(`${sessionId}$`));

  // This page is rotated in the file.
  await finding('S-702').getByRole('button', { name: 'Im PDF anzeigen' }).click();
  // Both matter: the viewer must turn to the right page, and the marking must lie within the
  // visible part, although the page is rotated.
  await expect(page.getByText('Seite 2 / 3', { exact: true })).toBeVisible();
  await expect(page.getByRole('img', { name: 'S-702' })).toBeInViewport();
  await button('PDF schließen').click();

  // The same account in a separate session is enough to act as a second person.
  const colleague = await TestClient.signedIn(server.address, 'office');
  const path = `/project-imports/${sessionId}`;
  // The decision must name the revision and the model hash that it is based on, so the current
  // state is read first.
  const session = ImportSession.parse((await colleague.get(path)).body);
  // This moves the review on after the browser has loaded it. The browser's next save is then
  // based on an old revision and must be refused.
  await colleague.send('POST', `${path}/review`, {
    expectedReviewRevision: session.reviewSummary?.reviewRevision,
    expectedModelHash: session.normalizedModelHash,
    action: { type: 'ACCEPT_DERIVED_GROUP', group: 'DERIVED_VECTOR_TRANSIT' },
  });
  await finding('S-702').getByRole('button', { name: 'Manuell korrigieren' }).click();
  await page.getByLabel('Korrigierte Adresse').fill('Erlenweg 21a');
  await button('Korrektur speichern').click();
  const refusal = page.getByRole('alert').filter({ hasText: 'zwischenzeitlich geändert' });
  await expect(refusal).toBeInViewport();
  // The refusal must not cost the user any input. The second click saves the same text without
  // typing it again, so the page must have picked up the new revision by then.
  await expect(page.getByLabel('Korrigierte Adresse')).toHaveValue('Erlenweg 21a');
  await button('Korrektur speichern').click();
  await expect(finding('S-702')).toContainText('Behoben');

  // Not limited to one card, so this can be the only such button on the page. The next line shows
  // that it belonged to HK 71.
  await button('Vorschlag übernehmen').click();
  await expect(finding('HK 71')).toContainText('Behoben');
  await finding('VK 711').getByRole('button', { name: 'Manuell korrigieren' }).click();
  // Saved without typing anything: for VK 711 the value that the form opens with is accepted as
  // the correction.
  await button('Korrektur speichern').click();
  await expect(finding('VK 711')).toContainText('Behoben');
  // The remaining hints and the calculated data are confirmed in bulk. Only with both done, and
  // the single findings resolved, is the import ready for approval.
  await button('Alle Hinweise bestätigen').click();
  await button('Alle berechneten Daten bestätigen').click();
  await expect(page.getByText('Bereit zur Freigabe')).toBeVisible();
  await button('Ergebnis bestätigen').click();

  await page.getByRole('checkbox', { name: /Warnungen geprüft/ }).check();
  await button('Weiter').click();
  await button('Import freigeben (Approve)').click();
  await button('Projekt erstellen').click();
  await expect(page.getByRole('heading', { name: 'Projekt erfolgreich erstellt' })).toBeVisible();
  const project = findDemoRecord(store.records.projects, 'name', 'Erlenhof');
  // The user typed just the street and number; the city is expected to be kept from the plan.
  expect(findDemoRecord(project.schachts, 'number', 'S-702').address).toBe('Erlenweg 21a, Musterstadt');
});
