import { findDemoRecord } from '../server/findDemoRecord.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

test('a crew completes splices at a POP without a network, guided by pictures of the equipment', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const pop = findDemoRecord(project.pops, 'designation', 'P1');
  const countDone = () =>
    findActivePlan(project, pop.id)?.assignments.filter(({ progress }) => progress.completed).length;
  expect(countDone()).toBe(2);
  await signIn(page, 'crew1');
  await goOffline(page);
  await page.goto(`/projects/${project.id}/pops/${pop.id}/splice-plan`);

  const expectPicture = async (name: string) => {
    const picture = page.getByRole('img', { name });
    await expect
      .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
      .toBeGreaterThan(0);
  };
  const evs = page.getByRole('button', { name: /^EVS 1 · 2 von 6/ });
  await expectPicture('ODF mit EVS-Modulen');
  expect((await evs.boundingBox())?.y).toBeLessThan(422);
  await evs.tap();
  await expectPicture('Geöffneter EVS-Einschub');

  const complete = page.getByRole('button', { name: 'Ausführung lokal erfassen' });
  for (const tube of [3, 4]) {
    await page.getByRole('button', { name: `C1 · HK-Bd ${tube}` }).tap();
    await expectPicture('Geöffnete Spleißkassette');
    await complete.tap();
    await page.getByRole('dialog').getByRole('button', { name: 'Ausführung lokal erfassen' }).tap();
    await expect(page.getByText('Wartet auf Synchronisation')).toBeVisible();
    await expect(complete).toBeDisabled();
    await page.getByRole('button', { name: 'Zurück zum EVS' }).tap();
  }
  await page.reload();
  await expect(page.getByText('Wartet auf Synchronisation 2')).toBeVisible();

  await context.setOffline(false);
  await expect(page.getByRole('button', { name: /^EVS 1 · 4 von 6/ })).toBeVisible({ timeout: 30_000 });
  expect(countDone()).toBe(4);
});
