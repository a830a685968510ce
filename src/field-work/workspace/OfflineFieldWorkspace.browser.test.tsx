import { expect, test, vi } from 'vitest';
import { type Locator, page } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import { CREW, createTestServer, OTHER_CREW } from '../../offline/testing/createTestServer.ts';
import { openTestWindow, prepareDevice } from '../../offline/testing/openTestWindow.ts';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import {
  PROJECT_ID,
  testAssignment,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import type { FieldRoute } from './ObjectPages.tsx';
import { OfflineFieldWorkspace } from './OfflineFieldWorkspace.tsx';

const pipes = page.getByRole('checkbox', { name: 'Rohrmontage' });
const gasStops = page.getByRole('checkbox', { name: 'Gasstop-Montage' });

interface Options {
  readonly address?: string;
  readonly user?: User;
  /** What happens to the device before the screen opens; may put other operations in place of the layer's. */
  readonly prepare?: (layer: OfflineLayer) => Partial<OfflineLayer> | Promise<void>;
}

/** A crew at a cabinet. */
function openCabinet(section: string, options?: Options) {
  return openScreen({ projectId: PROJECT_ID, objectId: testId('kvz1'), section }, options);
}

/** A crew with its own vault and a server that can be disturbed. */
async function openScreen(route: FieldRoute | undefined, { address, user = CREW, prepare }: Options = {}) {
  const server = createTestServer();
  const { layer, device, close } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const changed = await prepare?.(layer);
  renderWithLayer(<OfflineFieldWorkspace user={user} route={route} />, {}, { ...layer, ...changed }, address);
  return { server, layer, device, close };
}

/** Several of them come before anything is drawn anew. */
function press(control: Locator): void {
  const element = control.element();
  if (element instanceof HTMLElement) element.click();
}

test('a tick shows once it is stored; one that can’t be stored never shows', async () => {
  const queueFieldOperation = vi.fn<OfflineLayer['queueFieldOperation']>();
  const { layer, close } = await openCabinet('checklist', {
    prepare: (real) => {
      queueFieldOperation.mockImplementation(real.queueFieldOperation);
      queueFieldOperation.mockRejectedValueOnce(new DOMException('full', 'QuotaExceededError'));
      return { queueFieldOperation };
    },
  });
  await pipes.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Speicher voll');
  await expect.element(pipes).not.toBeChecked();

  await pipes.click();
  await expect.element(pipes).toBeChecked();
  await expect.element(page.getByRole('listitem').getByText('Ausstehend')).toBeVisible();
  await expect.element(page.getByRole('banner').getByText('Ausstehend')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  expect(await layer.listOperations()).toHaveLength(1);
  close();
});

test('beside its box a tick is only read out as waiting, and no longer than it waits', async () => {
  const { layer, device, close } = await openCabinet('checklist');
  device.isOnline = false;
  await pipes.click();
  const news = page.getByText('Synchronisierung steht aus');
  await expect.element(news).toBeInTheDocument();
  await expect.element(news).toHaveClass('read-out');
  device.isOnline = true;
  await layer.runSync(true);
  await expect.element(news, { timeout: 1000 }).not.toBeInTheDocument();
  close();
});

test('an entry that failed is told of, whatever another one of the same moment says', async () => {
  const { close } = await openCabinet('checklist', {
    prepare: (real) => {
      const queueFieldOperation = vi.fn(real.queueFieldOperation);
      queueFieldOperation.mockRejectedValueOnce(new DOMException('full', 'QuotaExceededError'));
      return { queueFieldOperation };
    },
  });
  await expect.element(gasStops).toBeVisible();
  for (const line of [pipes, gasStops]) press(line);
  await expect.element(gasStops).toBeChecked();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Speicher voll');
  close();
});

test('work goes on while a long delivery runs', async () => {
  const { server, layer, close } = await openCabinet('checklist');
  let letGo = () => {};
  server.injectFault(/offline\/batch/, async (carryOut) => {
    await new Promise<void>((resolve) => {
      letGo = resolve;
    });
    return carryOut();
  });
  await pipes.click();
  void layer.runSync(true);
  await expect.poll(() => server.count(/offline\/batch/)).toBe(1);
  await gasStops.click();
  await expect.element(gasStops).toBeChecked();
  letGo();
  await expect.poll(() => server.applied).toHaveLength(2);
  close();
});

test('a tick that the server refuses says so in its own line', async () => {
  const { server, layer, device, close } = await openCabinet('checklist');
  const colleaguesTick = { version: 5, value: { completed: false } };
  server.items.set(`${testId('kvz1')}|KVZ_CHECKLIST|PIPES`, colleaguesTick);
  device.isOnline = false;
  await pipes.click();
  await expect.element(pipes).toBeChecked();
  device.isOnline = true;
  await layer.runSync(true);
  const line = page.getByRole('listitem').filter({ has: pipes });
  await expect.element(line).toHaveTextContent('Konflikt, Prüfung erforderlich');
  await expect.element(pipes).not.toBeChecked();
  close();
});

test('a comment goes to what was chosen last, and only once', async () => {
  const { layer, device, close } = await openCabinet('comments', { address: '/?scope=itemCode:PIPES' });
  device.isOnline = false;
  const scope = page.getByRole('combobox');
  await expect.element(scope).toHaveValue('itemCode:PIPES');
  await scope.selectOptions('itemCode:GAS_STOPS');
  const field = page.getByRole('textbox');
  await field.fill('Deckel klemmt');
  device.isOnline = true;
  await layer.refreshPackage(PROJECT_ID);
  device.isOnline = false;
  await expect.element(scope).toHaveValue('itemCode:GAS_STOPS');
  await expect.element(field).toHaveValue('Deckel klemmt');

  const save = page.getByRole('button', { name: 'Auf dem Gerät speichern' });
  press(save);
  press(save);
  await expect.element(field).toHaveValue('');
  const comments = (await layer.listOperations()).map(({ wire }) => wire.payload);
  expect(comments).toEqual([{ text: 'Deckel klemmt', itemCode: 'GAS_STOPS' }]);
  close();
});

test('a comment that the server doesn’t have yet leaves a sign above the list', async () => {
  const { layer, device, close } = await openCabinet('comments');
  device.isOnline = false;
  await page.getByRole('textbox').fill('Deckel klemmt');
  await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).click();
  const sign = page.getByRole('link', { name: 'Noch nicht bestätigt: 1' });
  await expect.element(sign).toHaveAttribute('href', expect.stringMatching(/^\/offline\?screen=queue/));
  device.isOnline = true;
  await layer.runSync(true);
  await expect.element(sign).not.toBeInTheDocument();
  close();
});

test('on a splice’s own page every comment is about the splice', async () => {
  const plan = { id: testId('plan'), version: 1, signature: 's'.repeat(64) };
  const splice = testAssignment('splice', { offline: { objectId: testId('M1'), plan } });
  const muffe = testObject('M1', { kind: 'Muffe', assignments: [splice] });
  const stored = testPackage([[muffe, {}]], { user: CREW });
  const route = { projectId: PROJECT_ID, assignmentId: splice.id };
  const { layer, device, close } = await openScreen(route, {
    prepare: (real) => real.putRecord('package', PROJECT_ID, stored),
  });
  device.isOnline = false; // The server has no such closure.
  const field = page.getByRole('textbox');
  for (const text of ['Erster', 'Zweiter']) {
    await field.fill(text);
    press(page.getByRole('button', { name: 'Auf dem Gerät speichern' }));
    await expect.element(field).toHaveValue('');
  }
  const comments = (await layer.listOperations()).map(({ wire }) => wire.payload);
  expect(comments).toEqual([
    { text: 'Erster', assignmentId: splice.id },
    { text: 'Zweiter', assignmentId: splice.id },
  ]);
  close();
});

test('a comment can be saved when its splice has meanwhile been planned away', async () => {
  const splice = testAssignment('splice', { sourceCable: 'HK 1' });
  const holdWith = (assignments: WorkAssignment[]) =>
    testPackage([[testObject('M1', { kind: 'Muffe', assignments }), {}]], { user: CREW });
  const route = { projectId: PROJECT_ID, objectId: testId('M1'), section: 'comments' };
  const { layer, device, close } = await openScreen(route, {
    prepare: (real) => real.putRecord('package', PROJECT_ID, holdWith([splice])),
  });
  device.isOnline = false;
  const scope = page.getByRole('combobox');
  await scope.selectOptions(`assignmentId:${splice.id}`);
  await page.getByRole('textbox').fill('Deckel klemmt');
  await layer.putRecord('package', PROJECT_ID, holdWith([]));
  layer.events.dispatchEvent(new Event('nrv:offline-change'));
  await expect.element(scope).not.toHaveTextContent('HK 1');
  press(page.getByRole('button', { name: 'Auf dem Gerät speichern' }));
  await expect.element(page.getByRole('textbox')).toHaveValue('');
  expect((await layer.listOperations()).map(({ wire }) => wire.payload)).toEqual([{ text: 'Deckel klemmt' }]);
  close();
});

test('the screen of all that is stored says why a trashed project has gone from it', async () => {
  const { close } = await openScreen(undefined, {
    address: `/offline?project=${PROJECT_ID}`,
    prepare: async (real) => {
      const stored = await real.readVaultRecord('package', PROJECT_ID);
      if (stored) await real.putRecord('package', PROJECT_ID, { ...stored, deleted: true });
    },
  });
  await expect.element(page.getByText('Projekt im Papierkorb.')).toBeVisible();
  close();
});

test('lists the stored projects in the order of the project list', async () => {
  const { close } = await openScreen(undefined, {
    address: '/offline?screen=packages',
    prepare: async (real) => {
      const stored = await real.readVaultRecord('package', PROJECT_ID);
      for (const name of ['Ortsnetz 10', 'Ortsnetz 9', 'Auenviertel']) {
        const id = testId(name);
        if (stored) await real.putRecord('package', id, { ...stored, project: { id, name } });
      }
    },
  });
  const choice = page.getByRole('combobox', { name: 'Projekte' });
  await expect.element(choice).toHaveTextContent(/Auenviertel.*Ortsnetz 9.*Ortsnetz 10/);
  close();
});

test('a queue that is still being read isn’t called empty', async () => {
  let finishReading = () => {};
  const reading = new Promise<[]>((resolve) => {
    finishReading = () => resolve([]);
  });
  const { close } = await openScreen(undefined, {
    address: '/offline?screen=queue',
    prepare: () => ({ listOperations: () => reading }),
  });
  await expect.element(page.getByText('Wird geladen …')).toBeVisible();
  await expect.element(page.getByText('Keine Einträge')).not.toBeInTheDocument();
  finishReading();
  await expect.element(page.getByText('Keine Einträge')).toBeVisible();
  close();
});

test('the queue tells in the photos’ own words what keeps one', async () => {
  const wire = {
    operationType: 'PHOTO_DELETE',
    objectType: 'Kvz',
    objectId: testId('kvz1'),
    payload: { photoId: testId('photo') },
  } as const;
  const waiting = { syncStatus: 'RETRYABLE_ERROR', lastError: 'PHOTO_DRIVE_UNAVAILABLE' } as const;
  const { close } = await openScreen(undefined, {
    address: '/offline?screen=queue',
    prepare: () => ({
      listOperations: async () => [testOperation(1, wire, waiting)],
      cancelOperation: () => Promise.reject(new Error('PHOTO_CANCEL_RECONCILE')),
    }),
  });
  await expect.element(page.getByText('wird automatisch erneut gesendet')).toBeVisible();
  await page.getByRole('button', { name: 'abhängige Aktionen verwerfen' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Bestätigen' }).click();
  await expect.element(page.getByText('Entfernung über die Fotokarte anfordern')).toBeVisible();
  close();
});

test('a package that has expired takes nothing more', async () => {
  const { layer, close } = await openCabinet('checklist', {
    prepare: async (real) => {
      const stored = await real.readVaultRecord('package', PROJECT_ID);
      const expiresAt = '2026-01-01T00:00:00.000Z';
      if (stored) await real.putRecord('package', PROJECT_ID, { ...stored, expiresAt });
    },
  });
  await pipes.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Paket online erneuern');
  await expect.element(pipes).not.toBeChecked();
  expect(await layer.listOperations()).toEqual([]);
  close();
});

test('a locked vault shows nothing, and opens again only for whom the server doesn’t turn away', async () => {
  const { layer, close } = await openCabinet('checklist');
  await expect.element(pipes).toBeVisible();
  layer.lockVault();
  await expect.element(pipes).not.toBeInTheDocument();

  const retry = page.getByRole('button', { name: 'Erneut versuchen' });
  vi.stubGlobal('fetch', async () => Response.json({ code: 'UNAUTHORIZED' }, { status: 401 }));
  await retry.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(layer.getVaultUserId()).toBe('');

  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no network')));
  await retry.click();
  await expect.element(pipes).toBeVisible();
  close();
});

test('nobody sees a colleague’s work', async () => {
  const { close } = await openCabinet('checklist', { user: OTHER_CREW });
  await expect.element(page.getByRole('link', { name: 'Anmelden' })).toBeVisible();
  await expect.element(pipes).not.toBeInTheDocument();
  close();
});
