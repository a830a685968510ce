import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { expect, signIn, test } from './fixtures.ts';

test('employees don’t see the parts of the back office that only administrators may use', {
  tag: '@admin',
}, async ({ page, server }) => {
  await signIn(page, 'office');
  const offered = await listOffered(page, server);
  expect(Object.values(offered).filter((count) => count === 0)).toEqual([]);
  await page.context().clearCookies();
  await signIn(page, 'crew1');
  const isHidden = Object.keys(offered).map((part) => [part, 0]);
  expect(await listOffered(page, server)).toEqual(Object.fromEntries(isHidden));
});

test('an employee who opens an administrators’ address is redirected or refused, without requests for its data', {
  tag: '@admin',
}, async ({ page, server }) => {
  const projectPath = findProject(server);
  await signIn(page, 'crew1');
  const asked: string[] = [];
  page.on('request', (request) => {
    if (/\/api\/.*(cloud|trash|reports)/.test(request.url())) asked.push(request.url());
  });
  await page.goto('/cloud-storage');
  await page.waitForURL('**/home');
  for (const path of ['/admin/trash', `${projectPath}/manage`, `${projectPath}/period-report`]) {
    await page.goto(path);
    await expect(page.getByRole('alert'), path).toHaveText(/keine Berechtigung/);
  }
  expect(asked).toEqual([]);
});

/** Counts the links or buttons for each part of the back office that only administrators may use. */
async function listOffered(page: Page, server: StartedServer): Promise<Record<string, number>> {
  const projectPath = findProject(server);
  const countLinks = (path: string) => page.locator(`a[href="${path}"]`).count();
  const countButtons = (name: string) => page.getByRole('button', { name, exact: true }).count();

  await page.goto('/home');
  await page.locator('main a[href="/materials"]').waitFor();
  const home = { cloud: await countLinks('/cloud-storage'), trash: await countLinks('/admin/trash') };
  await page.goto(projectPath);
  await page.locator(`a[href="/materials?projectId=${projectPath.split('/').at(-1)}"]`).waitFor();
  const report = await countLinks(`${projectPath}/period-report`);
  await page.goto(`${projectPath}/tools`);
  await page.getByTestId('project-tools-menu').waitFor();
  const manage = await countLinks(`${projectPath}/manage`);
  await page.goto('/materials');
  await page.getByText('DR-96-01').waitFor();
  const giveBack = await countButtons('Als zurückgegeben markieren');
  const removeDrum = await countButtons('Löschen');
  await page.getByRole('tab', { name: 'Kassetten' }).click();
  await page.getByText('Lieferschein 4711').waitFor();
  return { ...home, report, manage, giveBack, removeDrum, removeReceipt: await countButtons('Löschen') };
}

function findProject({ store }: StartedServer): string {
  return `/projects/${findDemoRecord(store.records.projects, 'name', 'Auenviertel').id}`;
}
