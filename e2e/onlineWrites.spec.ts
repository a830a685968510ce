import type { Page, Request } from '@playwright/test';
import { refreshTable, rezizTopicsByPath } from '../src/core/api/refreshTable.ts';
import { colleagues, loseSession, signInAgain } from './changeUser.ts';
import { letPass, waitForResponses } from './letPass.ts';
import { expect, type Site, test } from './screenTest.ts';
import type { OnlineWrite } from './writes/OnlineWrite.ts';
import { resetFor } from './writes/resetFor.ts';
import { writesByModule } from './writes/writesByModule.ts';

// Recording traces of so many visits would take longer than the visits.
test.use({ trace: 'off', isForWriting: true });

for (const [module, writes] of Object.entries(writesByModule)) {
  for (const [number, write] of writes.entries()) {
    test(`an online write survives lost answers: ${write.name}`, { tag: `@${module}` }, async ({ site }) => {
      const word = `${module.slice(0, 2)}${number}`;
      if (!write.blocksNext) {
        await test.step('no answer, and another user signs in', () => changeUser(site, write, `${word}ua`));
      }
      await test.step('the answer gets lost, and the user does nothing', () =>
        loseAnswer(site, write, `${word}a`));
      await test.step('the answer gets lost, and the user sends it again', () =>
        pressAgain(site, write, `${word}b`));
      await test.step('the server never answers', () => neverAnswer(site, write, `${word}c`));
      if (write.expectKept) {
        await test.step('the answer gets lost, and the user continues to type', () =>
          typeOn(site, write, `${word}d`));
      }
    });
  }
}

test('every kind of online write is listed for these tests', { tag: '@editing' }, () => {
  const lines = Object.values(writesByModule).flat();
  const kinds = [...Object.keys(refreshTable), 'correction', 'everything', 'preview'];
  const untold = kinds.filter(
    (kind) => !sentByDevice.includes(kind) && !lines.some(({ changed }) => changed === kind),
  );
  const paths = lines.filter(({ changed }) => changed === 'fibre').map(({ request }) => makePath(request));
  const patternOf = (path: string) => rezizTopicsByPath.find(([pattern]) => pattern.test(path))?.[0];
  const known = new Set([...paths, sentByNobody].map(patternOf));
  const unwalked = rezizTopicsByPath.map(([pattern]) => pattern).filter((pattern) => !known.has(pattern));
  expect([...untold, ...unwalked.map(String)]).toEqual([]);
});

/**
 * `rezizTopicsByPath` knows this path, but no screen sends it: a POP's next revision is created by a correction.
 */
const sentByNobody = '/projects/p/pop-splice-plans/x/revisions';

/**
 * Kinds of the refresh table without an online write: deliveries of field work, and what is refreshed in addition
 * to `fibre`.
 */
const sentByDevice: readonly string[] = ['delivery', 'photoDelivery', 'cable', 'newCable'];

/** Returns a path that the request's pattern matches. */
function makePath(request: RegExp): string {
  return pathOf(request).replaceAll('.*', '/projects/p').replaceAll('[^/]+', 'x').replace(/\$$/, '');
}

async function loseAnswer(site: Site, write: OnlineWrite, word: string) {
  const { testControls } = site.server;
  const page = await openWrite(site, write, word);
  testControls.injectFault({ ...requestOf(write), what: { type: 'LOSE_ANSWER' } });
  await write.press(page, word);
  await expectStoredOnce(site, write, page, word);
}

async function pressAgain(site: Site, write: OnlineWrite, word: string) {
  const { page, reconnect } = await loseLine(site, write, word);
  await reconnect();
  await (write.pressAgain ?? write.press)(page, word);
  await expectStoredOnce(site, write, page, word);
}

/** The server stores the write, but its answer gets lost and the connection breaks. */
async function loseLine(site: Site, write: OnlineWrite, word: string) {
  const page = await openWrite(site, write, word);
  site.server.testControls.injectFault({ ...requestOf(write), what: { type: 'LOSE_ANSWER' } });
  const reconnect = await cutOffAfter(page, write);
  await write.press(page, word);
  await expectFailure(page);
  return { page, reconnect };
}

/**
 * Blocks the API once the write has been sent, so that the client can't find out whether it was stored. Only
 * `/auth/` stays reachable.
 */
async function cutOffAfter(page: Page, write: OnlineWrite): Promise<() => Promise<void>> {
  let isCutOff = false;
  await page.route(/\/api\/(?!auth\/)/, async (route) => {
    const isLate = isCutOff;
    isCutOff ||= isWrite(write, route.request());
    await (isLate ? route.abort() : route.continue());
  });
  return () => page.unrouteAll({ behavior: 'ignoreErrors' });
}

function isWrite(write: OnlineWrite, request: Request): boolean {
  return write.request.test(`${request.method()} ${new URL(request.url()).pathname.slice(4)}`);
}

async function neverAnswer(site: Site, write: OnlineWrite, word: string) {
  const { testControls } = site.server;
  const page = await openWrite(site, write, word);
  testControls.injectFault({ ...requestOf(write), times: 99, what: { type: 'NEVER_ANSWER' } });
  await write.press(page, word);
  await letPass(page, write.takesLong ? 168_000 : 40_000, (request) => !isWrite(write, request));
  await expectFailure(page);
  await write.expectKept?.(page, word);
  testControls.calm();
  await (write.pressAgain ?? write.press)(page, word);
  await expectStoredOnce(site, write, page, word);
}

/** The write is stored once, and text typed after it was sent is kept. */
async function typeOn(site: Site, write: OnlineWrite, word: string) {
  const { page, reconnect } = await loseLine(site, write, word);
  const next = `${word}e`;
  await (write.typeOn ?? write.prepare)?.(page, next);
  await reconnect();
  await letPass(page, 31_000);
  await expect(failures(page)).toHaveCount(0);
  await write.expectKept?.(page, next);
  if (!write.isRepeated) expect(acceptedOf(site, write)).toHaveLength(1);
  // Reloading discards what is still typed.
  await page.reload();
  await write.undo?.(page);
}

/**
 * Nothing may be sent under the name of another user who signs in before the connection returns. The first user
 * learns of the failure after signing in again.
 */
async function changeUser(site: Site, write: OnlineWrite, word: string) {
  const { testControls } = site.server;
  const page = await openWrite(site, write, word);
  testControls.injectFault({ ...requestOf(write), what: { type: 'NEVER_ANSWER' } });
  const sent = page.waitForRequest((request) => isWrite(write, request));
  await write.press(page, word);
  await sent;
  const colleague = colleagues[write.login];
  await loseSession(site, page, write.login);
  await signInAgain(page, colleague);
  await letPass(page, write.takesLong ? 160_000 : 45_000, (request) => !isWrite(write, request));
  await waitForResponses(page);
  expect(acceptedOf(site, write)).toEqual([]);
  const notes = page.getByText('Eine Änderung ist vielleicht nicht gespeichert');
  await expect(notes).toHaveCount(0);
  await loseSession(site, page, colleague);
  await signInAgain(page, write.login);
  if (write.changed === 'preview') return;
  await expect(notes).toBeVisible();
  await page.getByRole('button', { name: 'Schließen' }).click();
}

async function openWrite(site: Site, write: OnlineWrite, word: string): Promise<Page> {
  site.server.testControls.calm();
  const page = await site.enter(write.login);
  await resetFor(write, site.server, page);
  const opened = await site.open(write, 'WALK');
  await write.open?.(page);
  // The screen first shows cached data, which doesn't contain the last write or the reset.
  await opened.letPass(100);
  opened.leave();
  await write.prepare?.(page, word);
  // Requests sent during the preparation, such as previews, don't count.
  site.server.testControls.countWrites();
  return page;
}

async function expectStoredOnce(site: Site, write: OnlineWrite, page: Page, word: string) {
  await expect(async () => write.expectStored(page, word)).toPass({ timeout: 12_000 });
  await expect(failures(page)).toHaveCount(0);
  if (!write.isRepeated) await expect.poll(() => acceptedOf(site, write)).toHaveLength(1);
  await write.undo?.(page);
}

function acceptedOf({ server }: Site, { request }: OnlineWrite): readonly string[] {
  return server.testControls.accepted.filter((name) => request.test(name));
}

/** Expects an error message that doesn't mistake the user's own write for a conflict. */
async function expectFailure(page: Page) {
  await expect(failures(page).first()).toBeVisible();
  await expect(failures(page).filter({ hasText: /inzwischen|bereits/ })).toHaveCount(0);
}

function failures(page: Page) {
  const told = page
    .locator('main, dialog')
    .locator('[role=alert], .work-warning, .failure-note, [aria-live] p');
  return told.filter({
    visible: true,
    hasText:
      /nicht erreichbar|nichts bestätigt|Antwort verzögert|nicht verarbeitet|nicht gespeichert|Keine Verbindung|inzwischen|bereits/i,
  });
}

function requestOf({ request }: OnlineWrite) {
  return { method: /^\^([A-Z]+) /.exec(request.source)?.[1], path: pathOf(request) };
}

function pathOf({ source }: RegExp): string {
  return source.replace(/^\^[A-Z]+ /, '').replaceAll('\\/', '/');
}
