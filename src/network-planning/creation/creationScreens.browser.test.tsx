/*
 * Runs the creation screens in a real browser against a simulated server. Each test gives
 * `openScreen` a function that answers requests by method and path, and checks the recorded writes
 * in `sent` and the path shown after navigation. The tests for lost answers keep a `rows` array as
 * the server's store: the POST adds a record and then fails, so that the screen has to find the
 * record by searching.
 */
import type { ReactElement } from 'react';
import { Route, Routes, useLocation } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { NewCableScreen } from './NewCableScreen.tsx';
import { NewKvzScreen } from './NewKvzScreen.tsx';
import { NewMuffeScreen } from './NewMuffeScreen.tsx';
import { NewSchachtForm } from './NewSchachtForm.tsx';

/**
 * Takes a single digit; a second one would make the last group longer than the 12 characters of a
 * UUID.
 */
const idOf = (last: number) => `bbbbbbbb-0000-4000-8000-00000000000${last}`;
const newId = idOf(9);
const older = { id: idOf(1), number: 'INTERNAL-1', address: 'Erlenweg 1' };
const inSchacht = { designation: 'M1', schachtId: idOf(2), schacht: older };

const save = page.getByRole('button', { name: 'Speichern' });

// Each row gives the test name, the screen, the list that the search reads, the values to type by
// label, the fields of the stored record, and the path expected before the new id.
it.each<[string, ReactElement, string, Record<string, string>, object, string]>([
  [
    'a manhole without a number next to an older one',
    <NewSchachtForm key="schacht" />,
    'schachts',
    { Adresse: 'Erlenweg 1', Schachtnummer: ' ' },
    older,
    'created/schachts',
  ],
  [
    'a cabinet',
    <NewKvzScreen key="kvz" />,
    'kvz',
    { 'KVz-Nummer': 'KVz 1', Adresse: 'Erlenweg 3' },
    { number: 'KVz 1', address: 'Erlenweg 3' },
    'kvz',
  ],
  [
    'a closure in an existing manhole with the typed number but another address',
    <NewMuffeScreen key="muffe" />,
    'muffen',
    { Adresse: 'Erlenweg 5', Schachtnummer: 'S1' },
    { ...inSchacht, schacht: { number: 'S1', address: 'Erlenweg 1' } },
    'created/muffen',
  ],
])('creates no second record after a lost answer: %s', async (_what, screen, list, fields, record, next) => {
  // Merges closure and manhole fields into one row, so that the same store can serve each of the
  // lists. The row also acts as an older record that must not be mistaken for the new one.
  const rows = [{ ...inSchacht, ...older }];
  const { sent } = openScreen(screen, (to) => {
    // Only the tested list, requested with a query string, returns the stored rows. Other reads
    // get an empty list.
    if (!to.startsWith('POST')) return to.includes(`/${list}?`) ? listOf(rows) : listOf([]);
    // The order of the spreads matters: `record` overrides the default fields, and the new id
    // comes last because `older` brings its own.
    rows.push({ ...inSchacht, ...older, ...record, id: newId });
    // The record is already stored at this point, so the 502 stands for a write that succeeded but
    // whose answer was lost.
    return new Response('', { status: 502 });
  });
  for (const [label, value] of Object.entries(fields)) await page.getByLabelText(label).fill(value);
  await save.click();
  // The id in the path shows which record the search settled on. In the manhole case, the older
  // row has the same address and an internal number too, so finding just any match wouldn't be
  // enough.
  await expect.element(page.getByText(`${next}/${newId}`)).toBeVisible();
  expect(sent).toHaveLength(1);
});

it('creates no second cabinet if the user changes the form before the lost answer is resolved', async () => {
  const rows: object[] = [];
  // Once set, every request fails, including the search for the record. The outcome of the first
  // save thus stays unknown until the flag is reset.
  let isAway = false;
  const { sent } = openScreen(<NewKvzScreen />, (to) => {
    if (to.startsWith('POST')) {
      rows.push({ id: newId, number: 'KVz 1', address: 'Erlenweg 3' });
      // Set before the check below, so the POST itself fails too, after its record was stored.
      isAway = true;
    }
    if (isAway) throw new TypeError('Failed to fetch');
    return listOf(rows);
  });
  const [number, address] = [page.getByLabelText('KVz-Nummer'), page.getByLabelText('Adresse')];
  await number.fill('KVz 1');
  await address.fill('Erlenweg 3');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // Makes the form differ from what was sent. The next save must still resolve the earlier write
  // first, and sends no second POST.
  await address.fill('Erlenweg 4');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  isAway = false;
  // The search now gets through and finds the cabinet under the address that was sent, `Erlenweg
  // 3`. The form reports it and keeps the newer `Erlenweg 4`.
  await save.click();
  await expect.element(page.getByText('Schon angelegt: „KVz 1“')).toBeVisible();
  await expect.element(number).toHaveValue('KVz 1');
  await expect.element(address).toHaveValue('Erlenweg 4');
  // Three clicks on save led to one write.
  expect(sent).toHaveLength(1);
  await page.getByRole('link', { name: 'Öffnen' }).click();
  await expect.element(page.getByText(`/projects/${projectId}/kvz/${newId}`)).toBeVisible();
});

it('keeps the selected manhole if a closure whose answer was lost turns out to be stored', async () => {
  const rows: object[] = [];
  let isAway = false;
  openScreen(<NewMuffeScreen />, (to) => {
    if (to.startsWith('POST')) {
      // Only the address was typed, so the stored closure is recognised by `M1` and `Erlenweg 5`,
      // whatever number its manhole has.
      rows.push({ ...inSchacht, id: newId, schacht: { number: 'S1', address: 'Erlenweg 5' } });
      isAway = true;
    }
    if (isAway) throw new TypeError('Failed to fetch');
    if (to.includes('/object-search/')) return listOf([{ id: older.id, label: 'Erlenweg 1' }]);
    if (to.endsWith(`/schachts/${older.id}`)) return makeSchacht();
    return listOf(rows);
  });
  // Opens the picker while requests still succeed, because the manhole is selected later, when all
  // of them fail.
  await page.getByText('Vorhandenen Schacht verwenden').click();
  await page.getByLabelText('Adresse').fill('Erlenweg 5');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await page.getByRole('combobox', { name: 'Schachtnummer' }).selectOptions('Erlenweg 1');
  isAway = false;
  // Announces that the connection is back. The search resumes without another click on save.
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByText('Schon angelegt: „M1“')).toBeVisible();
  // The address comes from the selected manhole, not from the typed `Erlenweg 5`, so the selection
  // survived the discovery of the stored closure.
  await expect.element(page.getByLabelText('Adresse')).toHaveValue('Erlenweg 1');
});

it('opens the collapsed section with the field that prevents saving', async () => {
  const { sent } = openScreen(<NewKvzScreen />, () => listOf([]));
  await page.getByLabelText('KVz-Nummer').fill('KVz 1');
  await page.getByLabelText('Adresse').fill('Erlenweg 3');
  const cassettes = page.getByLabelText('Geplante Kassetten');
  await page.getByText('Weitere Angaben').click();
  // Empties a required number, which makes the form invalid. The next click hides the field again,
  // so the user couldn't see the cause.
  await cassettes.fill('');
  await page.getByText('Weitere Angaben').click();
  await expect.element(cassettes).not.toBeVisible();
  await save.click();
  await expect.element(cassettes).toBeVisible();
  expect(sent).toEqual([]);
});

it('creates a closure in the selected manhole', async () => {
  const { sent } = openScreen(<NewMuffeScreen />, (to) => {
    if (to.startsWith('POST')) return { ...inSchacht, id: newId };
    if (to.includes('/object-search/')) return listOf([{ id: older.id, label: 'Erlenweg 1' }]);
    if (to.endsWith(`/schachts/${older.id}`)) return makeSchacht();
    return listOf([]);
  });
  // Typed before the manhole is selected, to check that this number doesn't reach the request.
  await page.getByLabelText('Schachtnummer').fill('S7');
  await page.getByText('Vorhandenen Schacht verwenden').click();
  await page.getByRole('combobox', { name: 'Schachtnummer' }).selectOptions('Erlenweg 1');
  // Waits for the manhole's data, since the form can't be saved before it has loaded.
  await expect.element(page.getByLabelText('Adresse')).toHaveValue('Erlenweg 1');
  await save.click();
  // Polls because the click can return before the request is recorded. The body has the manhole's
  // address and no `S7`.
  await expect
    .poll(() => sent.map(({ body }) => body))
    .toEqual([
      { schachtId: older.id, address: 'Erlenweg 1', designation: 'M1', note: null, schachtNote: null },
    ]);
});

it('starts a cable at the POP in the query parameters, and returns to this POP', async () => {
  const popId = idOf(3);
  const { sent } = openScreen(
    <NewCableScreen />,
    (to) => (to.startsWith('POST') ? { id: newId } : listOf([{ id: idOf(4), label: 'M1' }])),
    `?pop=${popId}`,
  );
  await page.getByRole('combobox', { name: 'Muffe' }).selectOptions('M1');
  await save.click();
  await expect.element(page.getByText(`splice-planning/popEvs/${popId}`)).toBeVisible();
  // The POP from the query parameter determines the path of the request, and the chosen closure
  // goes into the body. The 96 fibres are the form's initial value, as the test doesn't touch that
  // field.
  expect(sent).toMatchObject([
    { to: expect.stringContaining(`/pops/${popId}/cables`), body: { muffeId: idOf(4), rezizCount: 96 } },
  ]);
});

/** Renders a creation screen. Once it navigates away, the page shows the new path. */
function openScreen(screen: ReactElement, answer: (to: string) => unknown, query = '') {
  // The wildcard route catches each path other than that of the form, so a test can read the
  // destination without rendering the real page.
  const routes = (
    <Routes>
      <Route path="/projects/:id/new" element={screen} />
      <Route path="*" element={<Address />} />
    </Routes>
  );
  return renderWithServer(routes, answer, `/projects/${projectId}/new${query}`);
}

/**
 * Shows only the path, so query parameters can't be checked through it.
 */
function Address() {
  return <p>{useLocation().pathname}</p>;
}

/**
 * Answers the request for a single manhole, which needs the whole record, unlike the short rows in
 * the lists.
 */
function makeSchacht() {
  const times = { createdAt: '', updatedAt: '' };
  return {
    ...older,
    ...times,
    projectId,
    latitude: null,
    longitude: null,
    note: null,
    version: 0,
    muffeCount: 1,
  };
}

/**
 * Wraps the items as a single complete page: `total` equals their number, so up to 25 items leave
 * no further page to load.
 */
function listOf(items: readonly unknown[]) {
  return { items, total: items.length, page: 1, pageSize: 25 };
}
