import { readFileSync } from 'node:fs';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test('the office’s open pages show splices that a crew has recorded offline', {
  tag: '@field-work',
}, async ({ browser, baseURL, server }) => {
  test.setTimeout(180_000);
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const pop = findDemoRecord(project.pops, 'designation', 'P1');
  const atMuffe = `/projects/${project.id}/muffen/${muffe.id}/splice-map`;
  const atPop = `/projects/${project.id}/pops/${pop.id}/splice-plan`;
  const photosBefore = project.photos.size;

  const onDesk = await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } });
  const [muffePlan, popPlan] = [await onDesk.newPage(), await onDesk.newPage()];
  await signIn(muffePlan, 'office');
  await muffePlan.goto(`${atMuffe}?onlineDetails=1`);
  await popPlan.goto(`${atPop}?onlineDetails=1`);
  await popPlan.getByRole('combobox', { name: 'Revision' }).selectOption('1 · Freigegeben · Aktiver Plan');
  await expect(muffePlan.getByText('Spleißfortschritt · 2 / 14')).toBeVisible();
  await expect(popPlan.getByText('Spleißfortschritt · 2 / 6')).toBeVisible();

  const onSite = await browser.newContext({
    baseURL,
    viewport: { width: 1024, height: 768 },
    hasTouch: true,
  });
  const morning = await onSite.newPage();
  await signIn(morning, 'crew1');
  await goOffline(morning);
  await morning.goto(atMuffe);
  await expect(morning.getByText(/^Objektfortschritt: \d+\s%$/)).toBeVisible();
  const splices = found(findActivePlan(project, muffe.id)).assignments;
  const inDiagram = morning.locator(`#muffe-assignment-${splices[2]?.id}`);
  await inDiagram.getByRole('button', { name: 'Markieren' }).tap();
  await expect(inDiagram).toContainText('Gespleißt');
  await morning.getByRole('button', { name: 'Karten' }).tap();
  const onCard = morning.locator(`#muffe-card-${splices[3]?.id}`);
  await onCard.getByRole('button', { name: 'Spleiß markieren' }).tap();
  await expect(onCard).toContainText('Gespleißt');
  const buffer = readFileSync('server/demo/photos/cabinet.jpg');
  const photo = { name: 'photo.jpg', mimeType: 'image/jpeg', buffer };
  await onCard.locator('input[type=file]:not([capture])').setInputFiles(photo);
  await morning.getByRole('button', { name: 'Foto sicher speichern' }).tap();
  await expect(morning.getByText('wartet auf Übertragung')).toHaveCount(1);
  await morning.close();

  const afternoon = await onSite.newPage();
  await afternoon.goto(atPop);
  await afternoon.getByRole('button', { name: /^EVS 1 / }).tap();
  for (const tube of [3, 4]) {
    await afternoon.getByRole('button', { name: `HK-Bd ${tube}` }).tap();
    await afternoon.getByRole('button', { name: 'Arbeit beginnen' }).tap();
    const complete = afternoon.getByRole('button', { name: 'Ausführung lokal erfassen' });
    await complete.tap();
    await afternoon.getByRole('dialog').getByRole('button', { name: 'Ausführung lokal erfassen' }).tap();
    await expect(afternoon.getByRole('dialog')).toHaveCount(0);
    await expect(complete).toBeDisabled();
    await afternoon.getByRole('button', { name: 'Zurück zum EVS' }).tap();
  }
  await onSite.setOffline(false);

  await expect(muffePlan.getByText('Spleißfortschritt · 4 / 14')).toBeVisible({ timeout: 60_000 });
  await expect(popPlan.getByText('Spleißfortschritt · 4 / 6')).toBeVisible({ timeout: 30_000 });
  for (const tube of [3, 4]) {
    await expect(muffePlan.getByRole('row', { name: `C1 P1 HK-Bd ${tube}` })).toContainText('Jonas Beck');
  }
  await expect.poll(() => project.photos.size, { timeout: 30_000 }).toBe(photosBefore + 1);
});
