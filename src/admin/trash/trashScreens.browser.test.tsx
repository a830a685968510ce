/*
 * Tests both trash screens in a browser against a fake server and a fake vault. Each test passes
 * showInTrash a function that answers requests by method and address, and changes local variables
 * to move the server into its next state. The writes end up in `sent` and the vault calls in
 * `steps`, so a test can check what the user sees as well as what was sent and recorded.
 */
import type { ReactNode } from 'react';
import { Route, Routes } from 'react-router';
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { TrashedProject } from '../../core/contracts/projectTrash.ts';
import { officeUser } from '../../core/contracts/userFixtures.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { OfflineLayerContext } from '../../offline/hooks/useOfflineLayer.ts';
import { offlineLayer } from '../../offline/offlineLayer.ts';
import { ProjectTrashScreen } from './ProjectTrashScreen.tsx';
import { TrashListScreen } from './TrashListScreen.tsx';

it('moves a project to the trash once its name is typed exactly, even after a refusal and a lost answer', async () => {
  let version = 3;
  let isGone = false;
  let isAway = false;
  let refusedReads = 0;
  // Each POST takes the next fault. The first is a refusal because the version has risen from 3 to
  // 4, the second a move that succeeds but whose answer gets lost. A third POST would simply
  // succeed.
  const faults = [
    () => {
      version = 4;
      return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    },
    () => {
      isGone = true;
      // The trash can't be read either for now, so the screen can't find out whether the move was
      // stored.
      isAway = true;
      throw new TypeError('Failed to fetch');
    },
  ];
  const { sent, steps } = showInTrash((to) => {
    if (to.startsWith('POST')) return faults.shift()?.() ?? {};
    if (to.includes('/project-trash')) {
      if (isAway) throw new TypeError('Failed to fetch');
      // The name differs from that of the preview, but the id is the same, and the search in the
      // trash compares only ids.
      return { items: [trashed('Birkenpark', 5)], total: 1 };
    }
    if (isGone) {
      refusedReads += 1;
      return Response.json({ code: 'PROJECT_DELETED' }, { status: 410 });
    }
    // The name contains two spaces in a row, which HTML would normally collapse into one.
    return { name: 'Aue  Süd', version, objects: 12, tasks: 3, photos: 4 };
  }, `/projects/${projectId}/manage`);

  await page.getByRole('button', { name: 'Projekt löschen' }).click();
  const field = page.getByLabelText(/^Projektnamen exakt eingeben/);
  const confirm = page.getByRole('button', { name: 'Projekt löschen bestätigen' });
  await expect.element(field).toHaveFocus();
  // biome-ignore lint/performance/useDomNodeTextContent: only `innerText` shows whether both spaces are visible
  expect((field.element().closest('label') as HTMLElement).innerText).toContain('Aue  Süd');
  // These differ from the name by one missing space, by a lower-case letter and by a trailing
  // space.
  for (const almost of ['Aue Süd', 'Aue  süd', 'Aue  Süd ']) {
    await field.fill(almost);
    await expect.element(confirm).toBeDisabled();
  }
  await field.fill('Aue  Süd');
  await confirm.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  // The typed name is still in the field, so the second attempt needs no new input.
  await confirm.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/Verbindung|Server/);
  // The user returns from another window. The project is refetched, but it is already gone.
  window.dispatchEvent(new Event('visibilitychange'));
  await expect.poll(() => refusedReads).toBe(1);
  // The refused read doesn't remove the form, because the move has already been tried and its
  // status is no longer idle.
  await expect.element(field).toHaveValue('Aue  Süd');
  expect(steps).toEqual([]);
  // Now the trash can be read again. The third click finds the project there, which is why only
  // two commands with the versions 3 and 4 were sent.
  isAway = false;
  await confirm.click();
  await expect.element(page.getByRole('region', { name: 'Birkenpark' })).toBeVisible();

  const bodies = sent.map(({ body }) => body as { requestId: string; version: number });
  expect(bodies.map((body) => body.version)).toEqual([3, 4]);
  expect(new Set(bodies.map((body) => body.requestId)).size).toBe(2);
  expect(steps).toEqual([`parked ${projectId}`]);
  // The count stays at 1, since the preview isn't requested again after the move.
  expect(refusedReads).toBe(1);
});

it('uses a new request id after the server has refused the first one, as when a colleague has restored the project', async () => {
  const { sent } = showInTrash((to) => {
    if (to.includes('/project-trash')) return { items: [], total: 0 };
    // The version equals the number of commands sent so far: 0 for the first attempt and 1 for the
    // second. A second command with version 1 therefore proves that the preview was refetched in
    // between.
    if (to.startsWith('GET')) return { name: 'Aue', version: sent.length, objects: 1, tasks: 0, photos: 0 };
    // The current command is already in `sent` when this function runs, so a length of 1 means the
    // first one.
    return sent.length === 1 ? Response.json({ code: 'IDEMPOTENCY_CONFLICT' }, { status: 409 }) : {};
  }, `/projects/${projectId}/manage`);
  await page.getByRole('button', { name: 'Projekt löschen' }).click();
  await page.getByRole('textbox').fill('Aue');
  const confirm = page.getByRole('button', { name: 'Projekt löschen bestätigen' });
  await confirm.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await confirm.click();
  await expect.element(page.getByText('Der Papierkorb ist leer.')).toBeVisible();
  const [first, second] = sent.map(({ body }) => body as { requestId: string; version: number });
  expect(second?.version).toBe(1);
  expect(second?.requestId).not.toBe(first?.requestId);
});

it('accepts a typed name although the stored one contains characters that no keyboard writes', async () => {
  // The name has a combining diaeresis, a no-break space followed by a zero-width space, a line
  // break, a tab and a final newline. The user types single plain spaces instead.
  const name = 'Su\u0308d\u00a0\u200bWest\r\nLos\t1\n';
  const { sent } = showInTrash((to) => {
    if (to.includes('/project-trash')) return { items: [], total: 0 };
    return { name, version: 0, objects: 1, tasks: 0, photos: 0 };
  }, `/projects/${projectId}/manage`);
  await page.getByRole('button', { name: 'Projekt löschen' }).click();
  await page.getByRole('textbox').fill('Süd West Los 1');
  await page.getByRole('button', { name: 'Projekt löschen bestätigen' }).click();
  await expect.element(page.getByText('Der Papierkorb ist leer.')).toBeVisible();
  // The command must carry the stored name with all its special characters, not the typed one.
  expect(sent[0]?.body).toMatchObject({ confirmName: name });
});

it('shows an error instead of the form if the project is already in the trash', async () => {
  showInTrash(
    () => Response.json({ code: 'PROJECT_DELETED' }, { status: 410 }),
    `/projects/${projectId}/manage`,
  );
  await expect.element(page.getByRole('alert')).toHaveTextContent('Projekt im Papierkorb');
  // The button that opens the form must be missing too, since there is no preview to act on.
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});

it('retries a refused restore with the current version, and then focuses the next project', async () => {
  let items = [trashed('Birkenpark', 7), trashed('Altbau', 2)];
  let answerList = () => {};
  const { sent, steps } = showInTrash(async (to) => {
    // The first restore is refused, and from then on the list contains version 8 instead of 7.
    if (to.startsWith('POST') && sent.length === 1) {
      items = [trashed('Birkenpark', 8), trashed('Altbau', 2)];
      return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    }
    if (to.startsWith('POST')) items = items.slice(1);
    // The list request that follows the second restore waits until answerList is called. This
    // makes the moment between the success and the new list observable.
    const held = to.startsWith('GET') && sent.length === 2;
    if (held) await new Promise<void>((resolve) => (answerList = resolve));
    return to.startsWith('POST') ? {} : { items, total: items.length };
  }, '/admin/trash');

  const others = page.getByRole('region', { name: 'Altbau' });
  await page.getByRole('region', { name: 'Birkenpark' }).getByRole('button').click();
  const restore = page.getByRole('dialog').getByRole('button', { name: 'Wiederherstellen' });
  await restore.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // Enter is pressed without a click before it, so this also checks that the focus stayed on the
  // restore button after the refusal.
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.element(others).toHaveFocus();
  // The dialog is closed, but the restore still counts as pending until the list has arrived, so
  // the other project can't be restored yet.
  await expect.element(others.getByRole('button')).toBeDisabled();
  expect(steps).toEqual([`released ${projectId}`, 'prepared']);
  answerList();
  await expect.element(others.getByRole('button')).toBeEnabled();
  await expect.element(page.getByText('Birkenpark')).not.toBeInTheDocument();
  // The focus must survive the removal of the restored panel from the list.
  await expect.element(others).toHaveFocus();

  const bodies = sent.map(({ body }) => body as { requestId: string });
  expect(bodies).toMatchObject([{ version: 7 }, { version: 8, confirmName: 'Birkenpark' }]);
  expect(bodies[0]?.requestId).not.toBe(bodies[1]?.requestId);
});

/**
 * The tests above can use this constant because their bodies run only after the whole module has
 * been evaluated.
 */
const projectId = 'aaaaaaaa-0000-4000-8000-000000000001';

/**
 * Only Birkenpark gets the id that the addresses and the expected vault calls use. Any other name
 * gets the second id, so a list can hold one more project without duplicate keys.
 */
function trashed(name: string, version: number): TrashedProject {
  return {
    id: name === 'Birkenpark' ? projectId : 'aaaaaaaa-0000-4000-8000-000000000002',
    name,
    version,
    deletedAt: '2026-03-01T08:00:00.000Z',
    deletedBy: { name: 'Katrin Vogt' },
    daysLeft: 29,
    canRestore: true,
    offlineNotices: [],
  };
}

/** Opens one of the two screens with an open vault. `steps` lists the calls to the vault. */
function showInTrash(answer: (to: string) => unknown, address: string) {
  const steps: string[] = [];
  // Only a string argument is added to the step. The call that prepares the packages passes a
  // boolean, so it's noted as plain 'prepared'.
  const note = (step: string) => async (id: unknown) => {
    steps.push(typeof id === 'string' ? `${step} ${id}` : step);
  };
  const layer = {
    ...offlineLayer,
    // Both screens ask for this id before they record anything in the vault.
    getVaultUserId: () => officeUser.id,
    markProjectDeleted: note('parked'),
    restoreDeletedProject: note('released'),
    prepareOfflinePackages: note('prepared'),
  };
  // Both routes are needed in one tree, because a successful move navigates from the first screen
  // to the second.
  const screens: ReactNode = (
    <OfflineLayerContext value={layer}>
      <Routes>
        <Route path="/projects/:id/manage" element={<ProjectTrashScreen user={officeUser} />} />
        <Route path="/admin/trash" element={<TrashListScreen user={officeUser} />} />
      </Routes>
    </OfflineLayerContext>
  );
  return { ...renderWithServer(screens, answer, address), steps };
}
