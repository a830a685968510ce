import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { expect, leaveTheNetwork, signIn, test } from './road.ts';
import { raiseCassettes } from './workAtCabinet.ts';

test.use({ serviceWorkers: 'allow', viewport: { width: 390, height: 844 }, hasTouch: true });

interface Work {
  readonly path: string;
  readonly enter: (page: Page) => Promise<void>;
  /** The office has written there, too, and left it as it was: only the version rises. */
  readonly meet: () => void;
  readonly isDone: () => boolean;
}

test('what was refused is entered again where its card leads, and nobody is asked about it any more', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  test.setTimeout(180_000);
  const all = listWork(server);
  await signIn(page, 'crew1');
  await leaveTheNetwork(page);
  for (const { path, enter } of all) {
    await page.goto(path);
    await enter(page);
  }

  for (const { meet } of all) meet();
  await context.setOffline(false);
  await page.goto('/offline?screen=conflicts');
  const cards = page.locator('.queue-item');
  await expect(cards).toHaveCount(all.length, { timeout: 60_000 });
  for (const [index, { path, enter, isDone }] of all.entries()) {
    expect(isDone(), path).toBe(false);
    await cards
      .first()
      .getByRole('link', { name: /^Neu erfassen/ })
      .tap();
    await enter(page);
    await expect.poll(isDone, { message: path, timeout: 30_000 }).toBe(true);
    await page.goto('/offline?screen=conflicts');
    await expect(page.getByRole('heading', { name: 'Synchronisierungskonflikte' })).toBeAttached();
    await expect(cards, path).toHaveCount(all.length - index - 1);
  }
});

function tick(name: RegExp) {
  return async (page: Page) => {
    const box = page.getByRole('checkbox', { name }).first();
    await box.tap();
    await expect(box).toBeChecked();
  };
}

async function complete(page: Page) {
  await page.getByRole('button', { name: 'Ausführung lokal erfassen' }).tap();
  await expect(page.getByText('Abgeschlossen').first()).toBeVisible();
}

function listWork({ store }: StartedServer): Work[] {
  const cabinets = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(cabinets.kvz, 'number', 'KVz 1');
  const ends = [...cabinets.cables.values()].flatMap((cable) => cable.ends);
  const isWithoutCables = ({ id }: typeof kvz) => !ends.some(({ point }) => point.id === id);
  const bare = found([...cabinets.kvz.values()].find(isWithoutCables));
  const atKvz = `/projects/${cabinets.id}/kvz`;
  const ofKvz = found(kvz.checklist.find(({ code }) => code === 'CABLE'));
  const counted = kvz.installedCassettes + 1;

  const closures = [...cabinets.muffen.values()].filter(({ works }) => works.length > 0);
  const muffe = found(closures.find(({ works }) => works.every(({ prepared }) => !prepared)));
  const atMuffe = `/projects/${cabinets.id}/muffen/${muffe.id}`;
  const [ofMuffe, direction] = [found(muffe.checklist[0]), found(muffe.works[0])];

  const spliced = findDemoRecord(store.records.projects, 'name', 'Birkenpark');
  const pop = findDemoRecord(spliced.pops, 'designation', 'P1');
  const { assignments } = found(findActivePlan(spliced, pop.id));
  const { id, progress } = found(assignments.find((splice) => !splice.progress.completed));
  return [
    {
      path: `${atKvz}/${kvz.id}/checklist`,
      enter: tick(/^Kabelmontage/),
      meet: () => (ofKvz.version += 1),
      isDone: () => ofKvz.completed,
    },
    {
      path: `${atKvz}/${kvz.id}/cassettes`,
      enter: (page) => raiseCassettes(page, 1),
      meet: () => (kvz.cassetteVersion += 1),
      isDone: () => kvz.installedCassettes === counted,
    },
    {
      path: `${atKvz}/${bare.id}/checklist`,
      enter: tick(/^Kabellängenmarkierung/),
      meet: () => (bare.labelVersion += 1),
      isDone: () => bare.cableLabelInstalled,
    },
    {
      path: `${atMuffe}/checklist`,
      enter: tick(/^Muffe montiert/),
      meet: () => (ofMuffe.version += 1),
      isDone: () => ofMuffe.completed,
    },
    {
      path: `${atMuffe}/checklist`,
      enter: tick(/^12 /),
      meet: () => (muffe.cassettesVersion += 1),
      isDone: () => muffe.installedCassettes === 12,
    },
    {
      path: `${atMuffe}/works`,
      enter: tick(/./),
      meet: () => (direction.version += 1),
      isDone: () => direction.prepared,
    },
    {
      path: `/projects/${spliced.id}/pops/${pop.id}/installation`,
      enter: tick(/./),
      meet: () => (pop.installationVersion += 1),
      isDone: () => pop.installationCompleted,
    },
    {
      path: `/projects/${spliced.id}/splices/${id}`,
      enter: complete,
      meet: () => (progress.version += 1),
      isDone: () => progress.completed,
    },
  ];
}
