import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { typeFast } from '../../core/ui/typeFast.ts';
import { ActivityHistory } from './ActivityHistory.tsx';

const projectId = 'de000000-0000-4000-8000-000000000001';
const muffeId = 'de000000-0000-4000-8000-000000000002';
const actorId = 'de000000-0000-4000-8000-000000000003';

it('filters the log by the address, by clicks and by typed text, and shows names instead of ids', async () => {
  const asked = showLog(`/?entityId=${muffeId}&entityType=Muffe`);
  const about = `entityId=${muffeId}&entityType=Muffe`;
  await expect.element(page.getByLabelText('Objekt UUID')).toHaveValue('S1 · M1');
  await page.getByRole('button', { name: 'Weiter' }).click();
  await page.getByRole('button', { name: 'Jonas Beck' }).click();
  await expect.element(page.getByLabelText('Mitarbeiter UUID')).toHaveValue('Jonas Beck');
  await expect
    .poll(asked)
    .toEqual([`page=1&${about}`, `page=2&${about}`, `page=1&${about}&actorId=${actorId}`]);

  await page.getByRole('button', { name: 'Filter zurücksetzen' }).click();
  await expect.element(page.getByLabelText('Objekt UUID')).toHaveValue('');
  await page.getByRole('button', { name: 'Mehr' }).click();
  await typeFast(page.getByLabelText('Aktion'), 'kvz angelegt');
  await expect.element(page.getByLabelText('Aktion')).toHaveValue('KVz angelegt');
  await page.getByLabelText('Von').fill('2026-03-01T10:00');
  const from = encodeURIComponent(new Date('2026-03-01T10:00').toISOString());
  await expect
    .poll(() => asked().slice(3))
    .toEqual(['page=1', 'page=1&action=KVZ_CREATED', `page=1&action=KVZ_CREATED&from=${from}`]);
});

it('ignores times of an address that was cut off', async () => {
  const asked = showLog('/?action=MUFFE_CREATED&to=202&from=2026-03-01T1');
  await expect.element(page.getByText('Muffe angelegt')).toBeVisible();
  expect(asked()).toEqual(['page=1&action=MUFFE_CREATED']);
});

it('shows the details of a change once they are opened, without secrets', async () => {
  showLog('/');
  await expect.element(page.getByText('Muffe angelegt')).toBeVisible();
  expect(page.getByText('Bezeichnung').query()).toBeNull();
  await page.getByRole('button', { name: 'Änderung anzeigen' }).click();
  await expect.element(page.getByText('Bezeichnung')).toBeVisible();
  expect(document.body.textContent).not.toContain('geheim');
});

/** Renders the log. Returns a function that lists the queries sent to the server. */
function showLog(address: string): () => string[] {
  const asked: string[] = [];
  const entry = {
    id: '1',
    action: 'MUFFE_CREATED',
    createdAt: '2026-03-01T10:00:00.000Z',
    actor: { id: actorId, name: 'Jonas Beck' },
    object: { kind: 'Muffe', id: muffeId, label: 'S1 · M1' },
    changes: { after: { designation: 'M1', accessToken: 'geheim' }, passwordHash: 'geheim' },
  };
  renderWithServer(
    <ActivityHistory projectId={projectId} />,
    (to) => {
      asked.push(to.split('?')[1] ?? '');
      return { items: [entry], total: 60 };
    },
    address,
  );
  return () => asked;
}
