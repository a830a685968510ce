import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import {
  PROJECT_ID,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import { RefusedWorkLink } from '../remaining/RefusedWorkLink.tsx';
import { QueueTab } from './QueueTab.tsx';

const comment = (sequence: number, state: Partial<QueuedOperation>) =>
  testOperation(
    sequence,
    {
      operationType: 'COMMENT',
      objectType: 'Kvz',
      objectId: testId('kvz'),
      payload: { text: `Nr. ${sequence}.` },
    },
    state,
  );
const refused = { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' } as const;
const operations = Array.from({ length: 60 }, (_, index) =>
  comment(index + 1, index === 29 || index === 59 ? refused : { syncStatus: 'SYNCED' }),
);
const device = { packages: [], isRead: true, isBusy: false, runFieldAction: async () => true };
const entry = (number: number) => page.getByRole('article').filter({ hasText: `Nr. ${number}.` });
const hasFocus = (number: number) => () => entry(number).element().parentElement === document.activeElement;

test('opens the page with the linked entry and focuses the entry, even if the queue shows another page', async () => {
  const alarms = operations.filter(({ syncStatus }) => syncStatus === 'CONFLICT');
  renderWithLayer(
    <>
      {alarms.map((operation) => (
        <RefusedWorkLink key={operation.localSequence} operation={operation} projectId={PROJECT_ID} />
      ))}
      <QueueTab tab="queue" operations={operations} {...device} />
    </>,
  );
  const links = page.getByRole('link', { name: 'Konflikt' });
  await expect.element(entry(1)).toBeVisible();
  await links.first().click();
  await expect.poll(hasFocus(30)).toBe(true);
  await page.getByRole('button', { name: 'Zurück' }).click();
  await expect.element(entry(30)).not.toBeInTheDocument();
  for (const [link, number] of [
    [links.first(), 30],
    [links.last(), 60],
  ] as const) {
    await link.click();
    await expect.poll(hasFocus(number)).toBe(true);
    await expect.element(entry(number)).toBeInViewport();
  }
});

test('keeps the linked entry in the list of conflicts after it has been delivered', async () => {
  const address = `/offline?screen=conflicts#${testId('op30')}`;
  const { show } = renderWithLayer(
    <QueueTab tab="conflicts" operations={operations} {...device} />,
    {},
    {},
    address,
  );
  await expect.element(entry(30)).toBeVisible();
  const delivered = { syncStatus: 'SYNCED', lastError: null } as const;
  const settled = operations.map((operation) => ({ ...operation, ...delivered }));
  show(<QueueTab tab="conflicts" operations={settled} {...device} />);
  await expect.element(entry(60)).not.toBeInTheDocument();
  await expect.element(entry(30)).toHaveTextContent('Vom Server bestätigt');
});

test('names everything that is discarded with a started splice, on the card and in the dialog', async () => {
  const splice = { objectId: testId('M1'), pair: 'HK 1 · HK-Bd 3 → VK 2 · Bd 5' };
  const ofSplice = { objectType: 'SpliceAssignment', objectId: testId('splice') } as const;
  const start = testOperation(
    1,
    { ...ofSplice, operationType: 'SPLICE_START', payload: {} },
    { ...refused, lastError: 'OFFLINE_PLAN_CHANGED', splice },
  );
  const dependsOn = [start.wire.operationId];
  const completion = testOperation(
    2,
    { ...ofSplice, operationType: 'SPLICE_COMPLETE', payload: { completed: true }, dependsOn },
    { splice },
  );
  renderWithLayer(<QueueTab tab="conflicts" operations={[start, completion]} {...device} />);
  const card = page.getByRole('article');
  await expect.element(card).toHaveTextContent(/Gehört dazu:.*HK-Bd 3 → VK 2 · Bd 5 · Ja/);
  await card.getByRole('button', { name: /verwerfen/ }).click();
  const named = page.getByRole('dialog').getByRole('listitem');
  await expect.poll(() => named.all().length).toBe(2);
  await expect.element(named.last()).toHaveTextContent(`${splice.pair} · Ja`);
});

const measured = (sequence: number, payload: object, state: Partial<QueuedOperation>) =>
  testOperation(
    sequence,
    {
      operationType: 'CABLE_MARKER',
      objectType: 'CableEnd',
      objectId: testId('end'),
      payload,
      dependsOn: sequence > 1 ? [testId(`op${sequence - 1}`)] : [],
    },
    state,
  );
const before = { marker: 20, physicalLabelInstalled: false };

function storedEnd(marker: number) {
  const end = { id: testId('end'), side: 'A', marker, physicalLabelInstalled: false, version: 2 };
  const cable = testCable('VK 1', { kvzId: testId('KVz 1'), ends: [end] });
  return { ...device, packages: [testPackage([[testObject('KVz 1'), {}]], { cables: [cable] })] };
}

test('shows what the user changed, what depends on it and the server’s values before an entry is discarded', async () => {
  const chain = [
    measured(1, { marker: 20, physicalLabelInstalled: true }, { ...refused, seen: before }),
    measured(2, { marker: 21 }, { seen: before }),
    measured(3, { marker: 22 }, { seen: { marker: 21 } }),
  ];
  renderWithLayer(<QueueTab tab="conflicts" operations={chain} {...storedEnd(19)} />);
  const card = page.getByRole('article');
  await expect.element(card.getByRole('link', { name: 'Neu erfassen: VK 1' })).toBeVisible();
  const told = (place: typeof card) =>
    place
      .getByRole('listitem')
      .elements()
      .map(({ textContent }) => textContent?.replaceAll('\u00a0', ' '));
  const waiting = [
    'Physische Kabelmarkierung · 21 mZuletzt geladener Serverwert: 19 m',
    'Physische Kabelmarkierung · 22 mZuletzt geladener Serverwert: 19 m',
  ];
  expect(told(card)).toEqual(waiting);
  await card.getByRole('button', { name: /verwerfen/ }).click();
  expect(told(page.getByRole('dialog'))).toEqual([
    'Physische Kabelmarkierung · Kabellängenmarkierung angebracht: JaZuletzt geladener Serverwert: Nein',
    ...waiting,
  ]);
});

test('no longer offers to enter a value again once the server has it', async () => {
  const operation = measured(1, { marker: 21 }, { ...refused, seen: before });
  const { show } = renderWithLayer(<QueueTab tab="conflicts" operations={[operation]} {...storedEnd(19)} />);
  const again = page.getByRole('link', { name: /Neu erfassen/ });
  await expect.element(again).toBeVisible();
  show(<QueueTab tab="conflicts" operations={[operation]} {...storedEnd(21)} />);
  await expect.element(again).not.toBeInTheDocument();
  await expect.element(page.getByRole('button', { name: /verwerfen/ })).toHaveClass(/primary/);

  // As stored by an older build.
  const ended = { ...operation, syncStatus: 'REJECTED', lastError: 'OFFLINE_HELD' } as const;
  show(<QueueTab tab="queue" operations={[ended]} {...storedEnd(21)} />);
  await expect.element(page.getByRole('article')).toHaveTextContent('Der Server hat es inzwischen auch so.');
  await expect.element(page.getByRole('button', { name: /verwerfen/ })).toBeDisabled();
});
