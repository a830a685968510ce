import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test('a marker with a thousands separator, entered at a POP or a closure, is shown immediately and correctly', {
  tag: '@field-work',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const pop = findDemoRecord(project.pops, 'designation', 'PoP Aue');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M5');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'HK 4 Mühlenweg');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 61');
  await signIn(page, 'crew1');
  await goOffline(page);

  await page.goto(`/projects/${project.id}/pops/${pop.id}/cables`);
  const atPop = page.locator('.cable-meter').filter({ hasText: 'HK 4 Mühlenweg' });
  await atPop.getByRole('button', { name: 'Bearbeiten' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel(/^Anfangsmarkierung/).fill('1.250');
  await dialog.getByRole('button', { name: '1250 m' }).click();
  await dialog.getByRole('button', { name: 'Speichern' }).click();
  await expect(dialog).toBeHidden();
  await expect(atPop).toContainText('1250 m');

  await page.goto(`/projects/${project.id}/muffen/${muffe.id}/checklist`);
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await page.getByTestId('muffe-cable-direction-select').selectOption(cable.id);
  await page.getByTestId('muffe-cable-marker-b').fill('1.410,5');
  await page.getByTestId('muffe-cable-length-save').click();
  await page.getByTestId('muffe-cable-length-close').click();
  const atClosure = page.getByTestId('muffe-cable-length-bar');
  // The closure is at end B of the cable. The marker of the open object is first.
  await expect(atClosure).toContainText(/1410,5.m → .*1250.m/);
  await expect(atClosure).toContainText('160,5 m');

  // Every screen shows the new length before it is delivered.
  const listed = page.getByRole('listitem').filter({ hasText: 'HK 4 Mühlenweg' }).first();
  for (const path of [`/projects/${project.id}/cables`, `/offline?project=${project.id}&category=cables`]) {
    await page.goto(path);
    await expect(listed).toContainText('160,5 m');
  }
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/trace`);
  await page.getByText('Spleiße: 1/3').first().click();
  await expect(listed).toContainText('160,5 m');
  await page.goto(`/projects/${project.id}/topology`);
  await page.getByRole('searchbox').fill('PoP Aue');
  await page.keyboard.press('Enter');
  await page.getByRole('tab', { name: 'Kabel' }).click();
  await expect(listed).toContainText('160,5 m');
});
