import { readFileSync } from 'node:fs';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan, findDraft } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

const picture = {
  name: 'foto.jpg',
  mimeType: 'image/jpeg',
  buffer: readFileSync('server/demo/photos/cabinet.jpg'),
};

test('splices completed under a plan that has since been replaced are reported by name, and keep photo and comment', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  test.setTimeout(120_000);
  const office = await openOffice(server);
  const { project, muffe, trunk, branch } = office;
  await office.approveFirstPlan();
  const crew1 = await TestClient.signedIn(server.address, 'crew1');
  for (const { id } of office.splices().slice(0, 2)) {
    const path = `/projects/${project.id}/splice-assignments/${id}/progress`;
    expect((await crew1.send('PATCH', path, { completed: true, version: 0 })).status).toBe(200);
  }

  findDemoRecord(server.store.records.users, 'login', 'crew2').languageMode = 'de';
  await signIn(page, 'crew2');
  await goOffline(page);
  const spliceMap = `/projects/${project.id}/muffen/${muffe.id}/splice-map`;
  await page.goto(spliceMap);
  const card = (number: number) => page.locator(`#muffe-card-${office.splices()[number - 1]?.id}`);
  const mark = (number: number) => card(number).getByRole('button', { name: 'Spleiß markieren' });
  for (const number of [3, 4]) {
    await mark(number).tap();
    await expect(card(number)).toContainText('Gespleißt');
  }
  await card(3).locator('input[type=file]:not([capture])').setInputFiles(picture);
  await page.getByRole('textbox', { name: 'Kommentar' }).fill('Kassette 2');
  await page.getByRole('button', { name: 'Foto sicher speichern' }).tap();
  await expect(page.getByText('wartet auf Übertragung')).toHaveCount(1);
  await card(4).getByRole('button', { name: 'Kommentar' }).tap();
  await page.getByRole('textbox').fill('Faser 7 kurz');
  await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).tap();
  await expect(page.getByRole('link', { name: 'Noch nicht bestätigt: 1' })).toBeVisible();

  await office.replacePlan();
  await context.setOffline(false);
  await page.goto('/offline?screen=conflicts');
  const refused = page.locator('.queue-item');
  await expect(refused).toHaveCount(4, { timeout: 60_000 });
  await expect(refused.getByRole('heading')).toHaveText([/^M2/, /^M2/, /^M2/, /^M2/]);
  const pair = (number: number) => `${trunk} · HK-Bd ${number} → ${branch} · Bd ${number}`;
  await expect(refused.filter({ hasText: pair(3) })).toHaveCount(2);
  await expect(refused.filter({ hasText: pair(4) })).toHaveCount(2);

  // The finished splice that the new plan keeps is still done, the changed one is open again.
  await page.goto(spliceMap);
  await expect(page.getByText('Gespleißt 1 / 4')).toBeVisible({ timeout: 30_000 });
  await expect(mark(2)).toBeEnabled();
  const told = page.getByRole('link', { name: 'Vom Server nicht übernommen' });
  for (const number of [3, 4]) await expect(told).toContainText(pair(number));
  await mark(3).tap();
  await expect(card(3)).toContainText('Gespleißt');
  await page.goto('/offline?screen=conflicts');
  const again = refused.filter({ hasText: pair(4) }).getByRole('link', { name: /^Neu erfassen/ });
  await again.tap();
  await page.getByRole('button', { name: 'Ausführung lokal erfassen' }).tap();
  await expect
    .poll(() => office.splices().map(({ progress }) => progress.completed), { timeout: 30_000 })
    .toEqual([true, false, true, true]);
  // Splices that were made again are no longer reported.
  await page.goto(spliceMap);
  await expect(page.getByText('Gespleißt 3 / 4')).toBeVisible();
  await expect(told).toHaveCount(0);

  // Cards of splices that were made again stay until the user discards them. Photo and comment still have to be
  // delivered.
  await page.goto('/offline?screen=conflicts');
  const tryAgain = page.getByRole('button', { name: 'Erneut versuchen' });
  await expect(tryAgain).toHaveCount(2);
  await tryAgain.last().tap();
  await expect(tryAgain).toHaveCount(1);
  await tryAgain.tap();
  const arrived = () => [...project.photos.values()].filter(({ objectId }) => objectId === muffe.id);
  await expect
    .poll(() => arrived().map(({ scope }) => scope), { timeout: 30_000 })
    .toEqual([{ type: 'GENERAL' }]);
  expect(arrived()[0]?.comment).toBe(`${pair(3)} · 12F: Kassette 2`);
  const comments = [...project.comments.values()].filter(({ objectId }) => objectId === muffe.id);
  expect(comments.map(({ text }) => text)).toEqual([`${pair(4)} · 12F: Faser 7 kurz`]);
});

test('a photo and a comment begun on a splice’s own page survive a new plan, and can be moved to the closure', {
  tag: '@field-work',
}, async ({ page, server }) => {
  const office = await openOffice(server);
  const { project, muffe, trunk, branch } = office;
  await office.approveFirstPlan();
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/splices/${office.splices()[1]?.id}`);
  await page.locator('.splice-card input[type=file]:not([capture])').setInputFiles(picture);
  const photoComment = page.getByRole('textbox', { name: 'Kommentar (optional)' });
  await photoComment.fill('Kassette 2');
  const comment = page.getByRole('textbox', { name: 'Kommentar hinzufügen' });
  await comment.fill('Faser 7 kurz');

  await office.replacePlan();
  const renewed = page.waitForResponse((response) => response.url().includes('/offline/package'));
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await (await renewed).finished();
  await page.waitForTimeout(1000);
  await page.getByRole('button', { name: 'Foto sicher speichern' }).tap();
  await expect(photoComment).toBeHidden();
  await expect(comment).toHaveValue('Faser 7 kurz');
  await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).tap();
  await expect(comment).toBeHidden();
  // The splice no longer exists, but its page still links to what was entered there.
  await page.getByRole('link', { name: 'Noch nicht bestätigt: 2' }).tap();
  await expect(page.getByText('Faser 7 kurz')).toBeInViewport();

  await page.goto('/offline?screen=conflicts');
  const tryAgain = page.getByRole('button', { name: 'Erneut versuchen' });
  await expect(tryAgain).toHaveCount(2, { timeout: 30_000 });
  await tryAgain.last().tap();
  await expect(tryAgain).toHaveCount(1);
  await tryAgain.tap();
  const splice = `${trunk} · HK-Bd 2 → ${branch} · Bd 2 · 12F`;
  const textsOf = (records: Map<string, { objectId: string; text?: string; comment?: string }>) =>
    [...records.values()]
      .filter(({ objectId }) => objectId === muffe.id)
      .map((record) => record.comment ?? record.text);
  await expect.poll(() => textsOf(project.photos), { timeout: 30_000 }).toEqual([`${splice}: Kassette 2`]);
  await expect.poll(() => textsOf(project.comments)).toEqual([`${splice}: Faser 7 kurz`]);
});

/** Plans closure M2 as the office does, but with requests instead of clicks. */
async function openOffice(server: StartedServer) {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M2');
  const [c4, c5] = ['C4', 'C5'].map((name) => findDemoRecord(project.cables, 'cableDesignation', name));
  const tube = (cable: typeof c4, number: number) => found(cable?.tubeIds[number - 1]);
  const client = await TestClient.signedIn(server.address, 'office');
  const draft = () => found(findDraft(project, muffe.id));
  const splices = () => found(findActivePlan(project, muffe.id)).assignments;

  async function send(method: string, path: string, body?: object) {
    const answer = await client.send(method, `/projects/${project.id}${path}`, body);
    expect(answer, `${method} ${path}`).toMatchObject({ status: 200 });
    return answer.body;
  }

  /** Each of these requests increments the version of the draft. */
  const change = (method: string, path: string, body: object) =>
    send(method, `/splice-plans/${draft().id}${path}`, { version: draft().version, ...body });

  async function correct(path: string, version: number, changes: object) {
    const asked = { version, changes, reason: 'Aufmaß', sourceCorrection: false };
    const { token } = await send('POST', `/edit/${path}/preview`, asked);
    await send('POST', `/edit/${path}/apply`, { ...asked, token, confirmed: true });
  }

  async function approve(agreement: object) {
    await change('PATCH', '', { distributionConfirmed: true });
    const { validationToken, errors } = await send('GET', `/splice-plans/${draft().id}/validation`);
    expect(errors).toEqual([]);
    await change('POST', '/approve', { validationToken, ...agreement });
  }

  return {
    project,
    muffe,
    trunk: 'C4',
    branch: 'C5',
    splices,

    /** Approves a plan that splices the first four tubes, each to the tube with the same number. */
    async approveFirstPlan() {
      for (const { id, version, planId } of [...project.proposals.values()]) {
        if (planId !== draft().id) continue;
        const review = { version, planVersion: draft().version, action: 'DISMISS', reason: 'Überholt' };
        await send('POST', `/splice-proposals/${id}/review-pair`, review);
      }
      const pairs = [1, 2, 3, 4].map((number) => ({
        sourceTubeId: tube(c4, number),
        targetTubeId: tube(c5, number),
      }));
      await change('POST', '/assignments', { pairs });
      await change('POST', '/reserves', { tubeIds: [5, 6, 7, 8].map((number) => tube(c4, number)) });
      await approve({});
    },

    /** Gives the second splice, which is finished, another source tube, and keeps the others. */
    async replacePlan() {
      const plan = found(findActivePlan(project, muffe.id));
      await correct(`SplicePlan/${plan.id}`, plan.version, { revision: true });
      const reserve = found(draft().reserves.find(({ tubeId }) => tubeId === tube(c4, 5)));
      await change('DELETE', `/reserves/${reserve.id}`, {});
      const second = found(draft().assignments[1]);
      await correct(`SpliceAssignment/${second.id}`, draft().version, { sourceTubeId: tube(c4, 5) });
      await change('POST', '/reserves', { tubeIds: [tube(c4, 2)] });
      await approve({
        confirmReplacement: true,
        acknowledgeCompletedChanges: true,
        carryUnchanged: true,
        carryReason: 'Spleißung unverändert',
      });
    },
  };
}
