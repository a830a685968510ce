import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

test('a crew follows a fibre from a cabinet to its EVS position, and the path shows splices recorded offline', {
  tag: '@views',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 61');
  const trace = `/projects/${project.id}/kvz/${kvz.id}/trace`;
  const path = (onPage = page) =>
    onPage.getByRole('group').filter({ hasText: /^KVz 61 → PoP Aue · EVS 3 \(1\/B\)/ });
  const closure = (onPage = page) => path(onPage).getByRole('listitem').filter({ hasText: 'S27 · M5' });

  await signIn(page, 'crew1');
  await page.goto(trace);
  await expect(page.getByText('Aktueller Signalweg (Server)')).toBeVisible();
  await path().getByText('Spleiße: 1/3').tap();
  await expect(path().getByRole('listitem')).toHaveText([
    /KVz 61.*Aktuelles Objekt/,
    /VK 6 Mühlenweg.*Bd 2/,
    /S28 · M6.*Ausstehend.*HK-Bd 2 → Bd 2/,
    /HK 5 Mühlenweg.*HK-Bd 2/,
    /S27 · M5.*Ausstehend.*HK-Bd 2 → HK-Bd 2/,
    /HK 4 Mühlenweg.*HK-Bd 2/,
    /PoP Aue.*EVS 3 · 1\/B.*Gespleißt/,
    'VK 6 Mühlenweg ↔ VK 7 Mühlenweg',
  ]);

  await goOffline(page);
  await closure().getByRole('link').tap();
  await page.getByRole('link', { name: /Spleißkarte/ }).tap();
  await page.getByRole('button', { name: 'Karten' }).tap();
  await page.getByRole('button', { name: 'Spleiß markieren' }).first().tap();
  await expect(page.getByText('Gespleißt').first()).toBeVisible();
  await page.goBack();
  await page.goBack();
  await expect(path().getByText('Spleiße: 2/3')).toBeVisible();
  await page.close();

  const reopened = await context.newPage();
  await reopened.goto(trace);
  await expect(reopened.getByText('Offline-Paket')).toBeVisible();
  await path(reopened).getByText('Spleiße: 2/3').tap();
  await expect(closure(reopened)).toContainText('Gespleißt');

  await context.setOffline(false);
  await expect(reopened.getByText('Aktueller Signalweg (Server)')).toBeVisible({ timeout: 60_000 });
  await expect(closure(reopened)).toContainText('Gespleißt');
});
