import { findDemoRecord } from '../server/findDemoRecord.ts';
import { choose, expect, signIn, test } from './fixtures.ts';

const reason = 'Mit der Bauleitung geklärt';

test('a contradiction in a plan can be located and decided, and splices are proposed for all affected plans', {
  tag: '@documents',
}, async ({ page, server }) => {
  test.setTimeout(120_000);
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/projectAudit.section`);
  await page.getByRole('tab', { name: 'Konflikte' }).click();
  await choose(page, 'Geprüfter Import', 'Ausbau Süd');
  const variant = page.getByRole('combobox', { name: 'Bestätigter Wert' });
  const contradiction = page.getByRole('listitem').filter({ has: variant });
  await expect(contradiction).toContainText('VK 23');
  await contradiction.getByRole('link', { name: /^Grafikquelle/ }).click();
  await expect(page.locator('.workspace-document [aria-current]')).toBeInViewport();

  // Back restores the list as the user left it.
  await page.goBack();
  await page.getByLabel('Prüfkommentar / Begründung').fill(reason);
  await variant.selectOption({ label: 'Grafikquelle' });
  await expect(page.getByLabel('Prüfkommentar / Begründung')).toBeInViewport({ ratio: 1 });
  await page.getByRole('button', { name: 'Belegten Wert ausdrücklich bestätigen' }).click();
  await expect(contradiction).toHaveCount(0);
  const decided = [...project.analyses.values()]
    .flatMap(({ topology }) => topology)
    .filter(({ decision }) => decision?.comment === reason);
  expect(decided).toMatchObject([
    { status: 'CONFIRMED', decision: { fields: { selectedVariant: 'GRAPHIC' } } },
  ]);

  await page.getByRole('tab', { name: 'Übersicht' }).click();
  await page.getByRole('button', { name: 'Paketvorschau vorbereiten' }).click();
  server.testControls.injectFault({ method: 'POST', path: '/step$', what: { type: 'LOSE_ANSWER' } });
  const applyNext = page.getByRole('button', { name: 'Nächstes Paket ausdrücklich anwenden' });
  const progress = page.getByText(/\d \/ \d Eigentümer/);
  await expect(progress).toContainText('0 / 3');
  for (const done of [1, 2, 3]) {
    await applyNext.click();
    await expect(progress).toContainText(`${done} / 3`);
  }
  await expect(progress).toContainText('Abgeschlossen');
  await expect(page.getByRole('alert')).toHaveCount(0);
  const muffe = findDemoRecord(project.muffen, 'designation', 'M31');
  const plans = [...project.plans.values()].filter(({ ownerId }) => ownerId === muffe.id);
  const proposed = [...project.proposals.values()].filter(({ planId }) => planId === plans[0]?.id);
  expect([plans.length, proposed.length]).toEqual([1, 2]);
});

test('a crew completes two splices, and its comment is only stored with the first', {
  tag: '@documents',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const splices = () => [...project.plans.values()].flatMap(({ assignments }) => assignments);
  const countDone = () => splices().filter(({ progress }) => progress.completed).length;
  const doneBefore = countDone();
  await signIn(page, 'crew1');
  await page.goto(`/projects/${project.id}/planning`);
  const complete = page.getByRole('button', { name: 'Rohr als gespleißt markieren' });
  const comment = page.getByLabel('Arbeitskommentar');
  await comment.fill('Rohr gequetscht, neu abgesetzt');
  await complete.nth(0).click();
  await expect(comment).toHaveValue('');
  await expect(complete.nth(0)).toBeDisabled();
  await complete.nth(1).click();
  await expect(complete.nth(1)).toBeDisabled();
  await expect.poll(countDone).toBe(doneBefore + 2);
  const comments = [...project.comments.values()].filter(({ text }) => text.startsWith('Rohr gequetscht'));
  expect(comments).toHaveLength(1);
});
