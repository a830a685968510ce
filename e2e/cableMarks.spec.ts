import type { Page } from '@playwright/test';
import { createCable } from '../server/changes/createCable.ts';
import { removeCable } from '../server/changes/removeCable.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow', viewport: { width: 1300, height: 900 } });

test('every screen shows the mark that crews write on a cable’s sheath, whatever the office calls the cable', {
  tag: '@objects',
}, async ({ page, server }) => {
  test.setTimeout(180_000);
  const { path, kvz, muffe, twins, call, layThird } = findTwins(server);
  const marks = twins.map(markOf);
  await signIn(page, 'office');
  const screens = [
    `${path}/cables`,
    `${path}/kvz/${kvz.id}/cables`,
    `${path}/kvz/${kvz.id}/trace`,
    `${path}/muffen/${muffe.id}/works`,
    `${path}/muffen/${muffe.id}/splice-map`,
    `${path}/splices`,
  ];

  for (const names of [
    [null, null],
    ['VK Gartenweg', null],
    ['VK Gartenweg', 'VK Gartenweg'],
    ['VK Nord', 'VK Süd'],
  ]) {
    call(names);
    const expected = marks.map((mark, place) => [names[place], mark].filter(Boolean).join(' · '));
    for (const screen of screens) await expectNames(page, screen, expected);
  }

  const removeThird = layThird();
  await expectNames(page, `${path}/cables`, [`VK Nord · ${marks[0]}`, `VK Süd · ${marks[1]}`]);
  removeThird();
  await expectNames(page, `${path}/cables`, [`VK Nord · ${marks[0]}`, `VK Süd · ${marks[1]}`]);
  await page.goto('/materials');
  await page.getByRole('listitem').filter({ hasText: 'DR-96-01' }).locator('summary').click();
  await expect(page.getByRole('link', { name: `VK Nord · ${marks[0]}` })).toBeVisible();
});

test('a crew finds a cable by its mark without a network, even if the cable has been named since', {
  tag: '@field-work',
}, async ({ page, server }) => {
  test.setTimeout(90_000);
  const { path, muffe, twins, call, project } = findTwins(server);
  const [first = '', second = ''] = twins.map(markOf);
  call(['VK Gartenweg', null]);
  const alone = findDemoRecord(project.cables, 'cableDesignation', 'VK 3 Lindenallee');
  await signIn(page, 'crew1');
  await goOffline(page);

  await page.goto(path);
  const search = page.getByRole('searchbox');
  const hit = page.locator('.quick-hit');
  await search.fill(first);
  await expect(hit).toHaveText(new RegExp(`^VK Gartenweg · ${first}`));
  await search.fill(second.replace('Kabel ', ''));
  await expect(hit).toHaveText(new RegExp(`^${second}`));
  await search.fill(markOf(alone).replace('Kabel', 'Кабель'));
  await expect(hit).toHaveText(/^VK 3 Lindenallee/);
  await hit.click();
  await expect(page.getByRole('heading', { name: 'VK 3 Lindenallee' })).toBeVisible();

  await expectNames(page, `${path}/muffen/${muffe.id}/splice-map`, [`VK Gartenweg · ${first}`, second]);
  await page.goto(`${path}/kvz?search=${first.replace('Kabel ', '')}`);
  await expect(page.getByRole('link', { name: /^KVz 1\b/ })).toBeVisible();
});

/** Includes collapsed sections, since `toContainText` also reads hidden text. */
async function expectNames(page: Page, address: string, names: readonly string[]) {
  await page.goto(address);
  for (const name of names) {
    await expect(page.locator('main'), `${address}: ${name}`).toContainText(name);
  }
}

function markOf({ id }: { readonly id: string }): string {
  return `Kabel ${id.slice(0, 4)}`;
}

/**
 * Two cables with splices, readings and a drum between the same closure and cabinet. `call` changes their names.
 */
function findTwins({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  const office = findDemoRecord(store.records.users, 'login', 'office');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const twins = ['VK 1 Lindenallee', 'VK 2 Lindenallee'].map((name) =>
    findDemoRecord(project.cables, 'cableDesignation', name),
  );
  for (const cable of twins) cable.lineIdentifier = crypto.randomUUID();
  return {
    ...{ project, path: `/projects/${project.id}`, muffe, kvz, twins },
    call(names: readonly (string | null)[]) {
      for (const [place, cable] of twins.entries()) cable.cableDesignation = names[place] ?? null;
    },
    layThird() {
      const change = store.changeBy(office);
      const third = createCable(project, change, {
        a: { kind: 'Muffe', id: muffe.id },
        b: { kind: 'Kvz', id: kvz.id },
        lineIdentifier: crypto.randomUUID(),
        construction: null,
      });
      return () => removeCable(project, third, store.changeBy(office), third.version);
    },
  };
}
