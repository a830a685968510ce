import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow', hasTouch: true });

test('a crew can undo a wrong splice before and after its delivery', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const splices = found(findActivePlan(project, muffe.id)).assignments;
  const [third, fourth] = [found(splices[2]), found(splices[3])];
  const spliceMap = `/projects/${project.id}/muffen/${muffe.id}/splice-map`;
  const card = ({ id }: typeof third) => page.locator(`#muffe-card-${id}`);
  const mark = (splice: typeof third) => card(splice).getByRole('button', { name: /^Spleiß markieren/ });
  const takeBack = page.getByRole('link', { name: 'Falsch markiert?' });

  await signIn(page, 'crew1');
  await goOffline(page);
  await page.goto(spliceMap);
  for (const splice of [third, fourth]) await mark(splice).tap();

  await card(third).getByRole('link', { name: 'Falsch markiert?' }).tap();
  const entry = page.locator('.queue-item').filter({ hasText: 'HK-Bd 3' });
  await entry.getByRole('button', { name: /verwerfen$/ }).tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Bestätigen' }).tap();
  await expect(entry).toContainText('nicht an den Server übertragen');
  await page.goBack();
  await expect(mark(third)).toBeEnabled();

  // The splice is delivered just before the user discards it.
  await page
    .getByText(/^Gespleißt · /)
    .first()
    .tap();
  await card(fourth).getByRole('link', { name: 'Falsch markiert?' }).tap();
  await context.setOffline(false);
  await takeBack.tap();
  expect(fourth.progress.completed).toBe(true);
  await page.locator('.asked').getByRole('checkbox').uncheck();
  await expect.poll(() => fourth.progress.completed).toBe(false);
  await page.goto(spliceMap);
  await expect(mark(fourth)).toBeEnabled();
  expect(third.progress.completed).toBe(false);
});
