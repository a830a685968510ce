import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { expect, signIn, test } from './road.ts';

for (const appearance of ['light', 'dark'] as const) {
  for (const width of [390, 1440]) {
    test(`nobody is kept out, ${appearance} at ${width} px`, { tag: '@app' }, async ({
      page,
      context,
      server,
    }) => {
      test.setTimeout(120_000);
      await page.setViewportSize({ width, height: 900 });
      await page.addInitScript((chosen) => localStorage.setItem('nrv.theme', chosen), appearance);
      const [project] = server.store.records.projects.values();
      const [kvz] = project?.kvz.keys() ?? [];
      const projectPath = `/projects/${project?.id}`;

      await page.goto('/');
      await check(page);
      await page.getByTestId('login-submit').click();
      await check(page);
      await page.getByTestId('auth-tab-register').click();
      await check(page);

      await signIn(page, 'newcomer');
      await check(page);
      await page.getByRole('button', { name: 'Abmelden' }).click();

      await signIn(page, 'office');
      await expect(page.getByText('Auenviertel')).toBeVisible();
      await check(page);
      for (const path of [
        '/projects',
        '/tasks',
        '/more',
        '/browse/kvz',
        '/admin',
        '/settings',
        '/settings?tab=employees',
        '/settings?tab=company',
        '/users',
        `${projectPath}/members`,
        `${projectPath}/kvz/${kvz}`,
        `${projectPath}/kvz/${kvz}/checklist`,
        `${projectPath}/kvz/${kvz}/comments`,
        `${projectPath}/kvz/${kvz}/checklist?fieldWork=1`,
        '/offline?screen=packages',
        '/offline?screen=queue',
        projectPath,
      ]) {
        await page.goto(path);
        await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
        await page.waitForLoadState('networkidle');
        await check(page);
      }
      await context.setOffline(true);
      await expect(page.getByText(/^Offline verfügbar/)).toBeVisible();
      await check(page);
    });
  }
}

test('a crew gets to a project by the keyboard alone', { tag: '@app' }, async ({ page }) => {
  await page.goto('/');
  await tabTo(page, 'Login');
  await page.keyboard.type('crew1');
  await page.keyboard.press('Tab');
  await page.keyboard.type(demoPassword);
  await page.keyboard.press('Enter');
  await page.waitForURL('**/home');

  await tabTo(page, /^27?\s*Projekte/);
  await page.keyboard.press('Enter');
  await page.waitForURL('**/projects');
  await tabTo(page, /Auenviertel/);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: 'Auenviertel' })).toBeVisible();
});

async function check(page: Page) {
  // A screen that is still being loaded has no heading yet.
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
  const { violations } = await new AxeBuilder({ page }).analyze();
  const found = violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
  expect(found, page.url()).toEqual([]);
}

/** Walks on until the focus stands on something of that name. */
async function tabTo(page: Page, name: string | RegExp) {
  const wanted = page.getByRole('link', { name }).or(page.getByLabel(name)).and(page.locator(':focus'));
  for (let step = 0; step < 60; step += 1) {
    await page.keyboard.press('Tab');
    if ((await wanted.count()) > 0) return;
  }
  throw new Error(`No way to ${name} by keyboard`);
}
