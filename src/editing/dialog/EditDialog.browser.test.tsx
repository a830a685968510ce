import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { ObjectEditInfo, TechnicalPreview } from '../../core/contracts/editing.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { projectId } from '../editingFixtures.ts';
import { UnsavedChangesGuard } from '../forms/UnsavedChangesGuard.tsx';
import { ObjectEditTools } from './ObjectEditTools.tsx';

const id = 'bbbbbbbb-0000-4000-8000-000000000001';
const button = (name: string) => page.getByRole('button', { name, exact: true });
const dialog = page.getByRole('dialog');

const cabinet: ObjectEditInfo = {
  row: { version: 4, number: '12', address: 'Am Anger 5', latitude: 52.5012, longitude: 13.4 },
  fields: ['number', 'address', 'latitude', 'longitude'],
  choices: {},
  canEdit: true,
  manual: null,
  history: [],
};
const bundle: ObjectEditInfo = {
  ...cabinet,
  row: { version: 2, designation: 'MRV 1', ductCount: 12, diameter: 7 },
  fields: ['designation', 'note'],
};
const preview: TechnicalPreview = {
  before: {},
  after: {},
  changes: {},
  dependencies: { completed: 0, bindings: [], cables: [], performedMontage: 0, plans: [] },
  requiresRevision: false,
  blockers: [],
  token: 'token 1',
};

test('the input is kept during a refetch, and a reload after a stale save shows the new record', async () => {
  const server = showTools('Kvz', cabinet);
  await button('Bearbeiten').click();
  await page.getByLabelText('Adresse').fill('Am Anger 7');

  server.info = { ...cabinet, row: { ...cabinet.row, version: 5, address: 'Am Anger 6' } };
  await server.readAgain();
  await expect.element(page.getByLabelText('Adresse')).toHaveValue('Am Anger 7');

  server.refuseOnce('STALE_WRITE');
  await button('Speichern').click();
  await button('Aktuelle Daten laden').click();
  await expect.element(page.getByLabelText('Adresse')).toHaveValue('Am Anger 6');
  await page.getByLabelText('Adresse').fill('Am Anger 7');
  await button('Speichern').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(server.sent.map(({ body }) => [body.version, 'reason' in body])).toEqual([
    [4, false],
    [5, false],
  ]);
  expect(server.sent[1]?.body.changes).toEqual({
    number: '12',
    address: 'Am Anger 7',
    latitude: 52.5012,
    longitude: 13.4,
  });
});

test('a form begins with the server’s current values, not with those that the page has cached', async () => {
  const server = showTools('Kvz', cabinet);
  await expect.poll(() => server.reads).toBe(1);
  server.info = { ...cabinet, row: { ...cabinet.row, version: 9, address: 'Am Anger 9' } };
  await button('Bearbeiten').click();
  await expect.element(page.getByLabelText('Adresse')).toHaveValue('Am Anger 9');
});

test('numbers that the server sends as text fill their fields, and are saved as numbers', async () => {
  const row = { ...cabinet.row, latitude: '52.501200', longitude: '13.4' };
  const server = showTools('Kvz', { ...cabinet, row });
  await button('Bearbeiten').click();
  await expect.element(page.getByLabelText('Breitengrad')).toHaveValue('52,5012');
  await page.getByLabelText('Adresse').fill('Am Anger 7');
  await button('Speichern').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(server.sent[0]?.body.changes).toEqual({
    number: '12',
    address: 'Am Anger 7',
    latitude: 52.5012,
    longitude: 13.4,
  });
});

test('a manhole without a number can be corrected without one, and its record id isn’t shown', async () => {
  const number = `INTERNAL-${id}`;
  const server = showTools('Schacht', { ...cabinet, row: { ...cabinet.row, number } });
  await button('Bearbeiten').click();
  await expect.element(page.getByLabelText('Nummer')).toHaveValue('');
  await page.getByLabelText('Adresse').fill('Am Anger 7');
  await button('Speichern').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(server.sent[0]?.body.changes).toMatchObject({ number, address: 'Am Anger 7' });
});

test('nothing is sent while a number is unreadable or a source correction has no reason', async () => {
  const server = showTools('Kvz', cabinet);
  await button('Bearbeiten').click();
  await page.getByLabelText('Breitengrad').fill('52,5x');
  await button('Speichern').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await page.getByLabelText('Breitengrad').fill('52,5');
  await page.getByLabelText(/Fehler in der Quelldokumentation/).click();
  await page.getByLabelText('Grund der Korrektur').fill(' ab ');
  await button('Speichern').click();
  expect(server.sent).toEqual([]);
  await page.getByLabelText('Grund der Korrektur').fill('Falsch gelesen');
  await button('Speichern').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(server.sent[0]?.body).toMatchObject({
    sourceCorrection: true,
    reason: 'Falsch gelesen',
    changes: { latitude: 52.5 },
  });
});

test('an unchanged form closes immediately, but a changed one asks first', async () => {
  showTools('Kvz', cabinet);
  await button('Bearbeiten').click();
  await button('Abbrechen').click();
  await expect.element(dialog).not.toBeInTheDocument();

  await button('Bearbeiten').click();
  await page.getByLabelText('Adresse').fill('Am Anger 7');
  await userEvent.keyboard('{Escape}');
  await button('Weiter bearbeiten').click();
  await expect.element(page.getByLabelText('Adresse')).toHaveValue('Am Anger 7');
  await button('Abbrechen').click();
  await button('Änderungen verwerfen').click();
  await expect.element(dialog).not.toBeInTheDocument();
});

test('another screen can open the dialog of its plan, which creates a new revision of an approved plan', async () => {
  const plan = { ...cabinet, row: { version: 3, status: 'APPROVED', popId: id }, fields: ['note'] };
  const server = showTools('SplicePlan', plan);
  await expect.poll(() => server.reads).toBe(1);
  server.answer = preview;
  ask({ key: 'SplicePlan/another' });
  expect(dialog.elements()).toEqual([]);
  ask({ key: `SplicePlan/${id}`, mode: 'metadata' });
  await page.getByLabelText('Grund der Korrektur').fill('Neue Kabel');
  await button('Änderungen prüfen').click();
  await expect.element(button('Änderungen bestätigen')).toBeVisible();
  server.answer = { revisionId: projectId, row: { popId: id } };
  await button('Änderungen bestätigen').click();
  const link = page.getByRole('link', { name: 'Revision öffnen' });
  await expect
    .element(link)
    .toHaveAttribute('href', `/projects/${projectId}/pops/${id}?tab=plan&plan=${projectId}`);
  expect(server.sent.map(({ body }) => body.changes)).toEqual([{ revision: true }, { revision: true }]);
});

test('a removal sends no other changes, whatever the fields contain', async () => {
  const splice = { ...cabinet, row: { version: 1, note: 'x', muffeId: id }, fields: [] };
  const server = showTools('SpliceAssignment', splice);
  server.answer = preview;
  await button('Bearbeiten').click();
  await page.getByLabelText('Anmerkung').fill('anders');
  await page.getByLabelText('Dieses Paar aus dem Entwurf entfernen').click();
  await page.getByLabelText('Grund der Korrektur').fill('Doppelt');
  await button('Änderungen prüfen').click();
  await expect.element(button('Änderungen bestätigen')).toBeVisible();
  await expect.element(page.getByText('Dieses Paar aus dem Entwurf entfernen')).toBeVisible();
  expect(server.sent[0]?.body.changes).toEqual({ delete: true });
});

test('added ducts keep their markings while their number is retyped, and a double click can’t confirm them', async () => {
  const server = showTools('MicroductBundle', bundle);
  server.answer = { ...preview, before: { ductCount: 12 }, after: { ductCount: 14 } };
  await button('Bearbeiten').click();
  await button('Technische Daten korrigieren').click();
  const count = page.getByLabelText('Rohranzahl');
  await expect.element(count).toBeVisible();
  expect(document.activeElement).not.toBe(document.body);
  await count.fill('14');
  for (const duct of [13, 14]) {
    const group = page.getByRole('group', { name: `Zusatzrohr ${duct}` });
    await group.getByRole('combobox').selectOptions('Rot');
    await group.getByRole('textbox').fill(`Ring ${duct}`);
  }
  await count.fill('1');
  await expect.poll(() => page.getByRole('group', { name: /^Zusatzrohr/ }).elements().length).toBe(0);
  await count.fill('14');
  await page.getByLabelText('Grund der Korrektur').fill('Nachgelegt');
  await button('Änderungen prüfen').click();

  await expect.element(page.getByText('12 → 14')).toBeVisible();
  const secondTap = new MouseEvent('click', { detail: 2, bubbles: true });
  button('Änderungen bestätigen').element().dispatchEvent(secondTap);
  expect(document.activeElement).not.toBe(document.body);
  await expect.element(page.getByText('Rot · Ring 14')).toBeVisible();
  expect(server.sent.map(({ to }) => to.split('/').at(-1))).toEqual(['preview']);
  expect(server.sent[0]?.body.changes).toEqual({
    ductCount: 14,
    diameter: 7,
    extraMarkings: [
      { color: 'RED', identifier: 'Ring 13' },
      { color: 'RED', identifier: 'Ring 14' },
    ],
  });
  await button('Zurück zu den Feldern').click();
  await expect.element(count).toHaveValue('14');
});

test('a change with blockers can’t be confirmed', async () => {
  const server = showTools('MicroductBundle', bundle);
  server.answer = { ...preview, blockers: ['BUNDLE_DECREASE_REQUIRES_REVIEW'] };
  await button('Bearbeiten').click();
  await button('Technische Daten korrigieren').click();
  await page.getByLabelText('Rohranzahl').fill('10');
  await page.getByLabelText('Grund der Korrektur').fill('Zu viele');
  await button('Änderungen prüfen').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/Verringerung/);
  await expect.element(button('Änderungen bestätigen')).toBeDisabled();
});

test('an error report whose answer was lost isn’t sent twice', async () => {
  const server = showTools('Kvz', cabinet);
  await button('Fehler melden').click();
  await button('Fehlerbericht senden').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await page.getByLabelText('Erfasster Wert').fill('Am Anger 5');
  const changes = { field: '', incorrect: 'Am Anger 5', suggested: '', comment: '' };
  const entry = { action: 'ERROR_REPORTED', createdAt: '2026-03-02T09:14:00Z', actor: { name: 'Jana Vogt' } };
  server.loseOnce();
  await button('Fehlerbericht senden').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  server.info = { ...cabinet, history: [{ ...entry, id: 'report', changes }] };
  await button('Fehlerbericht senden').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(server.sent.map(({ body }) => body)).toEqual([changes]);
});

/** Renders the tools of an object inside the guard of unsaved changes. The server knows only this object. */
function showTools(kind: EntityKind, info: ObjectEditInfo) {
  const cache = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  const server = {
    info,
    reads: 0,
    answer: {} as object,
    sent: [] as { to: string; body: Record<string, unknown> }[],
    readAgain: () => cache.refetchQueries(),
    refuseOnce(code: string) {
      next = () => Response.json({ code }, { status: 409 });
    },
    loseOnce() {
      next = () => Promise.reject(new TypeError('Failed to fetch'));
    },
  };
  let next: (() => Response | Promise<Response>) | undefined;
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(async (url, { method = 'GET', body } = {}) => {
    if (method === 'GET') {
      if (!String(url).includes('/edit/')) return Response.json({ items: [], total: 0 });
      server.reads += 1;
      return Response.json(server.info);
    }
    server.sent.push({ to: `${method} ${url}`, body: JSON.parse(String(body)) });
    const answer = next;
    next = undefined;
    return answer ? answer() : Response.json(server.answer);
  });
  onTestFinished(() => fetch.mockRestore());
  const tools = (
    <UnsavedChangesGuard>
      <ObjectEditTools projectId={projectId} kind={kind} id={id} canEdit />
    </UnsavedChangesGuard>
  );
  const router = createMemoryRouter([{ path: '*', element: tools }]);
  renderForTest(
    <QueryClientProvider client={cache}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  );
  return server;
}

function ask(detail: WindowEventMap['nrv:edit']['detail']) {
  window.dispatchEvent(new CustomEvent('nrv:edit', { detail }));
}
