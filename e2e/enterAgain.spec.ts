import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';
import { raiseCassettes } from './workAtCabinet.ts';

test.use({ serviceWorkers: 'allow', viewport: { width: 390, height: 844 }, hasTouch: true });

interface Work {
  readonly path: string;
  readonly enter: (page: Page) => Promise<void>;
  /** Increments the record's version on the server, as if the office had saved it without a change. */
  readonly meet: () => void;
  readonly isDone: () => boolean;
}

test('a refused value can be entered again on the page that its card links to, which closes the card', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  test.setTimeout(180_000);
  const all = listWork(server);
  await signIn(page, 'crew1');
  await goOffline(page);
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

test('a card with several refused values links to those not entered again yet, and closes after the last one', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  test.setTimeout(120_000);
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const [read, measured] = ['VK 2 Lindenallee', 'VK 1 Lindenallee'].map((name) =>
    findDemoRecord(project.cables, 'cableDesignation', name),
  );
  const direction = found(muffe.works.find(({ cableId }) => cableId === read?.id));
  if (!read || !measured) throw new Error('The demo company has changed');
  await signIn(page, 'crew1');
  await goOffline(page);

  await enterReading(page, `/projects/${project.id}/cables/${read.id}`, '151');
  await page.goto(`/projects/${project.id}/muffen/${muffe.id}/works`);
  const box = page.getByRole('checkbox', { name: /^VK 2 Lindenallee/ });
  await box.tap();
  await expect(box).toBeChecked();
  const drumId = await enterReading(page, `/projects/${project.id}/cables/${measured.id}`, '251', true);

  // The office has entered other readings for both cables, and the same drum as the crew for one of them.
  for (const { ends } of [read, measured])
    Object.assign(ends[0], { marker: 7, version: ends[0].version + 1 });
  measured.cableDrumId = drumId;
  await context.setOffline(false);
  const cards = page.locator('.queue-item');
  const again = cards.first().getByRole('link', { name: /^Neu erfassen/ });
  const openCards = async (count: number) => {
    await page.goto('/offline?screen=conflicts');
    await expect(cards).toHaveCount(count, { timeout: 60_000 });
  };
  await openCards(2);
  await again.tap();
  await enterReading(page, undefined, '151');
  await expect.poll(() => read.ends[0].marker, { timeout: 30_000 }).toBe(151);
  await openCards(2);
  await again.tap();
  await expect(page).toHaveURL(/\/works/);
  await box.tap();
  await expect.poll(() => direction.prepared, { timeout: 30_000 }).toBe(true);
  await openCards(1);
  await again.tap();
  await enterReading(page, undefined, '251');
  await expect.poll(() => measured.ends[0].marker, { timeout: 30_000 }).toBe(251);
  await openCards(0);
});

test('a drum chosen without a network doesn’t replace the office’s choice at a cable whose other end has moved', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'VK 6 Mühlenweg');
  await signIn(page, 'crew1');
  await goOffline(page);
  await page.goto(`/projects/${project.id}/cables/${cable.id}`);
  await page.getByRole('button', { name: 'Bearbeiten' }).first().tap();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel(/^Endmarkierung/).fill('77');
  const drum = dialog.getByTestId('cable-drum-select');
  const others = await drum.getByRole('option').nth(2).getAttribute('value');
  await drum.selectOption({ index: 1 });
  await dialog.getByRole('button', { name: 'Speichern' }).tap();
  await expect(dialog).toBeHidden();

  const [start, end] = cable.ends;
  start.point = { kind: 'Muffe', id: findDemoRecord(project.muffen, 'designation', 'M5').id };
  start.version += 1;
  cable.cableDrumId = others;
  await context.setOffline(false);
  await page.goto('/offline?screen=conflicts');
  await expect(page.locator('.queue-item')).toHaveCount(1, { timeout: 60_000 });
  expect([cable.cableDrumId, end.marker]).toEqual([others, null]);
});

/** Enters the start marker of a cable, and also chooses a drum if `withDrum` is set. Returns the drum's id. */
async function enterReading(page: Page, path: string | undefined, value: string, withDrum = false) {
  if (path) await page.goto(path);
  await page.getByRole('button', { name: 'Bearbeiten' }).first().tap();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel(/^Anfangsmarkierung/).fill(value);
  const drum = dialog.getByTestId('cable-drum-select');
  if (withDrum) await drum.selectOption({ index: 1 });
  const drumId = withDrum ? await drum.inputValue() : null;
  await dialog.getByRole('button', { name: 'Speichern' }).tap();
  await expect(dialog).toBeHidden();
  return drumId;
}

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
