import type { Page, Request } from '@playwright/test';
import { refreshTable, rezizTopicsByPath } from '../src/core/api/refreshTable.ts';
import { colleagues, loseSession, signInAgain } from './changeUser.ts';
import { waitForResponses } from './openScreen.ts';
import { expect, type Site, test } from './screenTest.ts';
import type { OnlineWrite } from './writes/OnlineWrite.ts';
import { resetFor } from './writes/resetFor.ts';
import { writesByModule } from './writes/writesByModule.ts';

// Traces of so many visits would take longer than the visits.
test.use({ trace: 'off', isForWriting: true });

for (const [module, writes] of Object.entries(writesByModule)) {
  for (const [number, write] of writes.entries()) {
    test(`no answer to ${write.name}`, { tag: `@${module}` }, async ({ site }) => {
      const word = `${module.slice(0, 2)}${number}`;
      if (!write.blocksNext) {
        await test.step('no answer before somebody else signs in', () =>
          changeUser(site, write, `${word}ua`));
      }
      await test.step('lost after storing, and nothing else is pressed', () =>
        loseAnswer(site, write, `${word}a`));
      await test.step('lost after storing, and pressed again', () => pressAgain(site, write, `${word}b`));
      await test.step('no answer at all', () => neverAnswer(site, write, `${word}c`));
      if (write.expectKept) {
        await test.step('lost after storing, and typed on', () => typeOn(site, write, `${word}d`));
      }
    });
  }
}

test('every kind of online write has its line', () => {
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

/** The table knows it, but a POP's next revision comes with a correction. */
const sentByNobody = '/projects/p/pop-splice-plans/x/revisions';

/** What field work brings, and what other lines of the table are made of. */
const sentByDevice: readonly string[] = ['delivery', 'photoDelivery', 'cable', 'newCable'];

/** One that the request would match. */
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

/** Stores what was sent, and the answer gets lost with the line. */
async function loseLine(site: Site, write: OnlineWrite, word: string) {
  const page = await openWrite(site, write, word);
  site.server.testControls.injectFault({ ...requestOf(write), what: { type: 'LOSE_ANSWER' } });
  const reconnect = await cutOffAfter(page, write);
  await write.press(page, word);
  await expectFailure(page);
  return { page, reconnect };
}

/** Once the write has left, nobody can ask what became of it. Who is signed in stays known. */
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
  // A time-out ends a leap: in the midst of one the server would seem to be away, and the page would turn to the device.
  const [leaps, length] = write.takesLong ? [14, 12_000] : [10, 4000];
  for (let leap = 0; leap < leaps; leap += 1) {
    await page.clock.runFor(length);
    await page.waitForTimeout(50);
  }
  await expectFailure(page);
  await write.expectKept?.(page, word);
  testControls.calm();
  await (write.pressAgain ?? write.press)(page, word);
  await expectStoredOnce(site, write, page, word);
}

/** What was sent is stored once, and what is typed by then is still there. */
async function typeOn(site: Site, write: OnlineWrite, word: string) {
  const { page, reconnect } = await loseLine(site, write, word);
  const next = `${word}e`;
  await (write.typeOn ?? write.prepare)?.(page, next);
  await reconnect();
  await page.clock.runFor(31_000);
  await expect(failures(page)).toHaveCount(0);
  await write.expectKept?.(page, next);
  if (!write.isRepeated) expect(acceptedOf(site, write)).toHaveLength(1);
  // Nothing that is typed outlasts that.
  await page.reload();
  await write.undo?.(page);
}

/** Nothing goes out under the name of whoever signs in before the line is back. */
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
  await page.clock.runFor(write.takesLong ? 160_000 : 45_000);
  await waitForResponses(page);
  expect(acceptedOf(site, write)).toEqual([]);
  await loseSession(site, page, colleague);
  await signInAgain(page, write.login);
}

async function openWrite(site: Site, write: OnlineWrite, word: string): Promise<Page> {
  site.server.testControls.calm();
  const page = await site.enter(write.login);
  await resetFor(write, site.server, page);
  (await site.open(write, 'WALK')).leave();
  await write.open?.(page);
  await write.prepare?.(page, word);
  // What was merely checked before doesn't count.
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

/** Told in a word, and no conflict with oneself. */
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
