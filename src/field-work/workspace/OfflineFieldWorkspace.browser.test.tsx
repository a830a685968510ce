import type { ReactNode } from 'react';
import { describe, expect, test, vi } from 'vitest';
import { type Locator, page } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { wait } from '../../core/platform/wait.ts';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import { CREW, createTestServer, OTHER_CREW } from '../../offline/testing/createTestServer.ts';
import { openTestWindow, prepareDevice } from '../../offline/testing/openTestWindow.ts';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import {
  PROJECT_ID,
  testAssignment,
  testCable,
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
  /** Changes the device before the screen opens. May return functions that replace those of the layer. */
  readonly prepare?: (layer: OfflineLayer) => Partial<OfflineLayer> | Promise<void>;
}

/** Opens a section of a cabinet's page for a crew. */
function openCabinet(section: string, options?: Options) {
  return openScreen({ projectId: PROJECT_ID, objectId: testId('kvz1'), section }, options);
}

/** Opens the screen for a crew with its own vault, and a server in which tests can inject failures. */
async function openScreen(route: FieldRoute | undefined, { address, user = CREW, prepare }: Options = {}) {
  const server = createTestServer();
  const { layer, device, close } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const changed = await prepare?.(layer);
  const unsavedChanges = createUnsavedChanges();
  const surround = (screen: ReactNode) => (
    <DirtyFlagContext value={unsavedChanges.report}>
      <LeaveGuardContext value={{ unsavedChanges, askBefore: (step) => step() }}>
        <DraftStoreProvider owner={user.id}>{screen}</DraftStoreProvider>
      </LeaveGuardContext>
    </DirtyFlagContext>
  );
  const screen = surround(<OfflineFieldWorkspace user={user} route={route} />);
  const { show } = renderWithLayer(screen, {}, { ...layer, ...changed }, address);
  return { server, layer, device, close, leave: () => show(surround(null)), comeBack: () => show(screen) };
}

/** Clicks without waiting, so that several clicks arrive before the next render. */
function press(control: Locator): void {
  const element = control.element();
  if (element instanceof HTMLElement) element.click();
}

test('shows an item as checked once the change is stored, and never if it can’t be stored', async () => {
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

test('tells only screen readers that a checked item waits for delivery, and only until it is delivered', async () => {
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

test('keeps the error of a failed entry when another entry succeeds at the same moment', async () => {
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

test('accepts entries while a long delivery is running', async () => {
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

test('shows in a checklist item’s own row that the server has refused the change', async () => {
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

test('stores a comment only once, and for the scope that was chosen last', async () => {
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

test.each([
  ['empties the field', undefined, undefined],
  ['keeps the next comment', 'Schloss fehlt', 'itemCode:GAS_STOPS'],
  ['keeps the scope of the next comment', undefined, 'itemCode:GAS_STOPS'],
])('%s if the page was left and opened again while a comment was being stored', async (_, text, wanted) => {
  const storing = Promise.withResolvers<void>();
  const { layer, device, close, leave, comeBack } = await openCabinet('comments', {
    prepare: (real) => ({
      async queueFieldOperation(operation) {
        await storing.promise;
        return real.queueFieldOperation(operation);
      },
    }),
  });
  device.isOnline = false;
  const scope = page.getByRole('combobox');
  const field = page.getByRole('textbox');
  await field.fill('Deckel klemmt');
  press(page.getByRole('button', { name: 'Auf dem Gerät speichern' }));
  leave();
  await expect.element(field).not.toBeInTheDocument();
  comeBack();
  await expect.element(field).toHaveValue('Deckel klemmt');
  if (wanted) await scope.selectOptions(wanted);
  if (text) await field.fill(text);
  storing.resolve();
  await expect.poll(() => layer.listOperations()).toHaveLength(1);
  await new Promise((resolve) => setTimeout(resolve, 200));
  await expect.element(field).toHaveValue(text ?? '');
  await expect.element(scope).toHaveValue(wanted ?? '');
  close();
});

test('shows the number of undelivered comments above the list until they are delivered', async () => {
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

test('assigns every comment on a splice’s own page to the splice', async () => {
  const plan = { id: testId('plan'), version: 1, signature: 's'.repeat(64) };
  const splice = testAssignment('splice', { offline: { objectId: testId('M1'), plan } });
  const muffe = testObject('M1', { kind: 'Muffe', assignments: [splice] });
  const stored = testPackage([[muffe, {}]], { user: CREW });
  const route = { projectId: PROJECT_ID, assignmentId: splice.id };
  const { layer, device, close } = await openScreen(route, {
    prepare: (real) => real.putRecord('package', PROJECT_ID, stored),
  });
  // The test server has no such closure.
  device.isOnline = false;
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

describe('when the office removes a cable or splice, the crew can still save', () => {
  const plan = { id: testId('plan'), version: 1, signature: 's'.repeat(64) };
  const splice = testAssignment('splice', { sourceCable: 'HK 1', offline: { objectId: testId('M1'), plan } });
  const ends = ['A', 'B'].map((side) => ({ id: testId(`end${side}`), side, version: 0 }));
  const cable = testCable('HK 1', { muffeAId: testId('M1'), ends });
  const holdWith = (assignments: WorkAssignment[], cables: PackageCable[]) =>
    testPackage([[testObject('M1', { kind: 'Muffe', assignments }), {}]], { user: CREW, cables });
  const atClosure = { objectId: testId('M1') };

  test.each([
    {
      input: 'a comment on the splice',
      route: { ...atClosure, section: 'comments' },
      async enter() {
        await page.getByRole('combobox').selectOptions(`assignmentId:${splice.id}`);
        await page.getByRole('textbox').fill('Deckel klemmt');
      },
      button: 'Auf dem Gerät speichern',
      expected: { wire: { payload: { text: 'Deckel klemmt', assignmentId: splice.id }, plan } },
    },
    {
      input: 'a comment on the splice’s own page',
      route: { assignmentId: splice.id },
      enter: () => page.getByRole('textbox').fill('Deckel klemmt'),
      button: 'Auf dem Gerät speichern',
      expected: { wire: { payload: { text: 'Deckel klemmt', assignmentId: splice.id } }, splice: {} },
    },
    ...[
      { input: 'a reading', route: { ...atClosure, section: 'works' } },
      { input: 'a reading on the cable’s own page', route: { ...atClosure, cableId: cable.id } },
    ].map((row) => ({
      ...row,
      async enter() {
        await page.getByRole('button', { name: 'Bearbeiten: HK 1' }).click();
        await page.getByLabelText('Anfangsmarkierung').fill('12');
      },
      button: 'Speichern',
      expected: { wire: { objectId: testId('endA'), payload: { marker: 12 } }, cable: { name: 'HK 1' } },
    })),
    {
      input: 'the length of the cable',
      route: { ...atClosure, section: 'checklist' },
      async enter() {
        await page.getByTestId('muffe-checklist-cable-length-btn').click();
        await page.getByTestId('muffe-cable-marker-a').fill('12');
      },
      button: 'Speichern',
      expected: { wire: { objectId: testId('endA'), payload: { marker: 12 } }, cable: { name: 'HK 1' } },
    },
  ])('$input', async ({ route, enter, button, expected }) => {
    const { layer, device, close } = await openScreen(
      { projectId: PROJECT_ID, ...route },
      { prepare: (real) => real.putRecord('package', PROJECT_ID, holdWith([splice], [cable])) },
    );
    device.isOnline = false;
    await enter();
    await layer.putRecord('package', PROJECT_ID, holdWith([], []));
    layer.events.dispatchEvent(new Event('nrv:offline-change'));
    // Nothing on the screen may change, so there is nothing to wait for.
    await wait(500);
    await page.getByRole('button', { name: button, exact: true }).click();
    await expect.poll(() => layer.listOperations()).toMatchObject([expected]);
    close();
  });
});

test('offers only current splices for a comment, and forgets the choice at the other end of the cable', async () => {
  const splices = ['old', 'new'].map((name) => testAssignment(name, { sourceCable: 'HK 1' }));
  const cable = testCable('HK 1', { muffeAId: testId('M1'), muffeBId: testId('M2') });
  const holdWith = (assignments: WorkAssignment[]) =>
    testPackage(
      [
        [testObject('M1', { kind: 'Muffe', assignments }), {}],
        [testObject('M2', { kind: 'Muffe' }), {}],
      ],
      { user: CREW, cables: [cable] },
    );
  const { layer, device, close } = await openScreen(
    { projectId: PROJECT_ID, cableId: cable.id },
    { prepare: (real) => real.putRecord('package', PROJECT_ID, holdWith(splices.slice(0, 1))) },
  );
  device.isOnline = false;
  const scope = page.getByRole('combobox', { name: 'Kommentare' });
  const splice = scope.getByRole('option', { name: 'HK 1' });
  await page.getByRole('textbox', { name: 'Kommentar hinzufügen' }).fill('Deckel klemmt');
  await layer.putRecord('package', PROJECT_ID, holdWith(splices.slice(1)));
  layer.events.dispatchEvent(new Event('nrv:offline-change'));
  await expect.element(splice).toHaveValue(`assignmentId:${splices[1]?.id}`);

  await scope.selectOptions(`assignmentId:${splices[1]?.id}`);
  await page.getByRole('button', { name: 'M2' }).click();
  await expect.element(scope).toHaveValue('');
  await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).click();
  await expect
    .poll(async () => (await layer.listOperations()).map(({ wire }) => [wire.objectId, wire.payload]))
    .toEqual([[testId('M2'), { text: 'Deckel klemmt' }]]);
  close();
});

test.each([
  ['where it was begun, even if the office moves the cable to another one', 'KVz 1'],
  ['to which the office has moved the cable, if the former one was removed', 'KVz 2'],
])('stores a comment at the cabinet %s', async (_case, expected) => {
  const holdWith = (cabinet: string, cabinets = ['KVz 1', 'KVz 2']) =>
    testPackage(
      cabinets.map((name) => [testObject(name), {}]),
      { user: CREW, cables: [testCable('VK 1', { kvzId: testId(cabinet) })] },
    );
  const { layer, device, close } = await openScreen(
    { projectId: PROJECT_ID, cableId: testId('VK 1') },
    { prepare: (real) => real.putRecord('package', PROJECT_ID, holdWith('KVz 1')) },
  );
  device.isOnline = false;
  await page.getByRole('textbox').fill('Deckel klemmt');
  await layer.putRecord('package', PROJECT_ID, holdWith('KVz 2', [...new Set([expected, 'KVz 2'])]));
  layer.events.dispatchEvent(new Event('nrv:offline-change'));
  // Nothing on the screen may change if the cabinet is still there, so there is nothing to wait for.
  await wait(500);
  await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).click();
  await expect.poll(() => layer.listOperations()).toMatchObject([{ wire: { objectId: testId(expected) } }]);
  await expect.element(page.getByText('KVz 2')).toBeVisible();
  await expect.element(page.getByRole('link', { name: 'Noch nicht bestätigt: 1' })).toBeVisible();
  close();
});

test.each([
  ['still ends', 'M1'],
  ['now ends', 'M2'],
])(
  'stores a comment at its cabinet although the device lacks that for a while, and the cable %s at %s',
  async (_case, closureNow) => {
    const holdWith = (closure: string, ...cabinets: string[]) =>
      testPackage(
        [closure, ...cabinets].map((name) => [testObject(name), {}]),
        {
          user: CREW,
          cables: [testCable('VK 1', { muffeAId: testId(closure), kvzId: testId('KVz 1') })],
        },
      );
    const { layer, device, close } = await openScreen(
      { projectId: PROJECT_ID, cableId: testId('VK 1') },
      { prepare: (real) => real.putRecord('package', PROJECT_ID, holdWith('M1', 'KVz 1')) },
    );
    device.isOnline = false;
    await page.getByRole('button', { name: 'KVz 1' }).click();
    await page.getByRole('textbox').fill('Deckel klemmt');
    await layer.putRecord('package', PROJECT_ID, holdWith(closureNow));
    layer.events.dispatchEvent(new Event('nrv:offline-change'));
    // Nothing on the screen may change, so there is nothing to wait for.
    await wait(500);
    await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).click();
    await expect.poll(() => layer.listOperations()).toMatchObject([{ wire: { objectId: testId('KVz 1') } }]);
    close();
  },
);

test('says on the device screen that a selected project is in the trash', async () => {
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

test('doesn’t call the queue empty while the queue is still being read', async () => {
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

test('shows the specific error texts of photos in the queue', async () => {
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

test('accepts no entries for an expired package', async () => {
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

test('hides all data after the vault is locked, and doesn’t reopen the vault if the server refuses the user', async () => {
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

test('never shows a user another user’s work', async () => {
  const { close } = await openCabinet('checklist', { user: OTHER_CREW });
  await expect.element(page.getByRole('link', { name: 'Anmelden' })).toBeVisible();
  await expect.element(pipes).not.toBeInTheDocument();
  close();
});
