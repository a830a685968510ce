import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { CableEnd } from '../../core/contracts/cables.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeCable, makeEnd, projectId } from '../editingFixtures.ts';
import { CableEndPanel } from './CableEndPanel.tsx';

const marker = page.getByLabelText('Werksmarkierung (m)');
const save = page.getByRole('button', { name: 'Speichern' });
const reload = page.getByRole('button', { name: 'Aktuelle Daten laden' });
const alert = page.getByRole('alert');

it('keeps the input and its version when the cable is refetched', async () => {
  const { sent, show } = open(makeEnd({ version: 4, marker: 20 }), () => refusal('STALE_WRITE'));
  await marker.fill('21,5');
  show(panel(makeEnd({ version: 5, marker: 19, physicalLabelInstalled: true })));
  await expect.element(marker).toHaveValue('21,5');
  await save.click();
  await reload.click();
  const body = { version: 4, marker: 21.5, markerIssue: null, physicalLabelInstalled: false };
  expect(sent.map((request) => request.body)).toEqual([body]);
  await expect.element(page.getByRole('checkbox')).toBeChecked();
  await expect.element(marker).toHaveValue('21,5');
});

it('refuses a typed marker if the office has moved the end, until the user has loaded the current data', async () => {
  const end = makeEnd({ version: 4 });
  const moved = { ...end, endpoint: { ...end.endpoint, id: projectId, label: 'M2' } };
  const { sent, show } = open(end, () => ({}), moved);
  await marker.fill('21,5');
  // The page doesn't know yet that the end was moved.
  await save.click();
  await expect.element(alert).toHaveTextContent('inzwischen geändert');
  show(panel(moved));
  await expect.element(page.getByRole('heading', { name: 'M2' })).toBeVisible();
  await expect.element(save).toBeDisabled();
  await reload.click();
  await expect.element(marker).toHaveValue('21,5');
  expect(sent).toEqual([]);
  await save.click();
  await expect.poll(() => sent).toMatchObject([{ body: { version: 4, marker: 21.5 } }]);
});

it('refuses a marker that is sent again if the office has moved the end since the first attempt failed', async () => {
  const end = makeEnd({ version: 4 });
  const stored = { ...end };
  const { sent } = open(end, () => new Response('', { status: 503 }), stored);
  await marker.fill('21,5');
  await save.click();
  await expect.element(alert).toBeVisible();
  stored.endpoint = { ...end.endpoint, id: projectId, label: 'M2' };
  await save.click();
  await expect.element(alert).toHaveTextContent('inzwischen geändert');
  expect(sent).toHaveLength(1);
});

it('shows the refetched record after its own save', async () => {
  const { show } = open(makeEnd({ version: 4, marker: 20 }), () => ({}));
  await marker.fill('');
  await save.click();
  await expect.element(page.getByText('Änderungen gespeichert.')).toBeVisible();
  show(panel(makeEnd({ version: 6, marker: 22 })));
  await expect.element(marker).toHaveValue('22');
});

/** `stored` is the end that the server has. */
function open(end: CableEnd, onSave: () => unknown, stored = end) {
  return renderWithServer(panel(end), (to) =>
    to.startsWith('GET') ? makeCable({ ends: [stored] }) : onSave(),
  );
}

function panel(end: CableEnd) {
  return <CableEndPanel projectId={projectId} cable={makeCable()} end={end} user={{ role: 'EMPLOYEE' }} />;
}

function refusal(code: string) {
  return Response.json({ code }, { status: 409 });
}
