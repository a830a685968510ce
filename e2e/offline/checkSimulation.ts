import type { Page } from '@playwright/test';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';
import { isArchivedCancelled } from '../../src/offline/queue/classifyOperation.ts';
import { findRefusedChains } from '../../src/offline/queue/findRefusedChains.ts';
import { isPhoto } from '../../src/offline/sync/selectSyncBatch.ts';
import type { Book, Entry } from './createBook.ts';
import { liveThrough } from './createCrew.ts';
import { openVaults, type Site } from './createSite.ts';
import { findBookErrors } from './findBookErrors.ts';
import { openProject, type World } from './simulate.ts';
import { listQueue, prepare, runSync } from './tabSteps.ts';

/**
 * The faults stop, each user signs in and presses "retry" once. Then everything entered has arrived, or the crew sees
 * why it hasn't. Gives what is wrong.
 */
export async function checkSimulation(world: World): Promise<string[]> {
  world.server.switches.calm();
  world.server.switches.holdPhotos(null);
  openProject(world);
  const problems = [...world.surprises];
  const queued: QueuedOperation[] = [];
  for (const site of world.sites) {
    for (const login of site.logins) {
      const tab = await pressRetry(site, login);
      const queue = await listQueue(tab);
      queued.push(...queue);
      const refused = findRefusedChains(queue);
      for (const item of queue) {
        const problem = judge(item, refused, () => hasOtherWriter(world, item));
        if (problem) problems.push(`${login}: ${problem}: ${describeHistory(world.book, item, queue)}`);
      }
    }
  }
  const entered = new Map(world.sites.flatMap(({ crew }) => [...crew.entered]));
  // Somebody has entered those, too, but his tab died over it.
  for (const item of queued)
    if (!item.partOf) entered.set(item.wire.operationId, entered.get(item.wire.operationId) ?? item);
  problems.push(...world.book.findLostWords([...entered.values()], queued));
  // This also finds out what tabs have stored that died over it.
  problems.push(...(await findBookErrors(world.sites.map(({ crew }) => crew))));
  return problems;
}

async function pressRetry(site: Site, login: string): Promise<Page> {
  const [tab] = site.tabs;
  if (!tab) throw new Error('There is no tab left');
  // What is still under way comes to its end.
  await site.crew.letPass(60_000);
  // A run that still finds its session ended closes the vault, even in this very moment: then people sign in again.
  await site.crew.signIn(tab, login).catch(() => site.crew.signIn(tab, login));
  await openVaults(site);
  // A press during a run tries nothing twice.
  await liveThrough(site.crew, tab, 15_000);
  await runSync(tab, true);
  await prepare(tab);
  // On a busy machine the time runs ahead of the answers.
  for (let turn = 0; turn < 4; turn += 1) {
    await liveThrough(site.crew, tab, 120_000);
    const queue = await listQueue(tab);
    const refused = findRefusedChains(queue);
    if (queue.every(({ wire, syncStatus }) => syncStatus === 'SYNCED' || refused.has(wire.operationId)))
      break;
  }
  return tab;
}

function judge(
  item: QueuedOperation,
  refused: ReadonlySet<string>,
  hasCause: () => boolean,
): string | undefined {
  const { wire, syncStatus, lastError } = item;
  // Whether what has ended is on the server, or was said anew, the book tells.
  if (syncStatus === 'SYNCED' || isArchivedCancelled(item)) return undefined;
  // The crew was shut out of the project for the very moment of the upload.
  if (isPhoto(item) && lastError === 'FORBIDDEN') return undefined;
  if (syncStatus === 'CONFLICT' && lastError === 'STALE_WRITE') {
    return hasCause() ? undefined : 'in conflict with nobody';
  }
  if (syncStatus === 'CONFLICT' || syncStatus === 'REJECTED') return 'refused without a reason';
  return refused.has(wire.operationId) ? undefined : 'stuck';
}

/** Somebody else has written the same thing, or the device couldn't know what had become of an earlier write. */
function hasOtherWriter({ isGentle, sites, book }: World, { wire }: QueuedOperation): boolean {
  const written = book.listWritten(wire);
  const entered = [...sites.flatMap(({ crew }) => [...crew.entered.values()]), ...book.online];
  const others = entered.filter((entry) => entry.wire.userId !== wire.userId);
  return !isGentle || others.some((entry) => touches(book, entry, written));
}

function touches(book: Book, { wire, effects }: Entry, resources: readonly string[]): boolean {
  const touched = [...book.listWritten(wire), ...effects.map(({ resource }) => resource)];
  return touched.some((resource) => resources.includes(resource));
}

/** The operation with all that came before and after it at the same thing. */
function describeHistory(book: Book, item: QueuedOperation, queue: readonly QueuedOperation[]): string {
  const resources = [...book.listWritten(item.wire), ...item.effects.map(({ resource }) => resource)];
  const related = queue.filter((other) => other !== item && touches(book, other, resources));
  return [item, ...related].map(describe).join('\n  ');
}

function describe(item: QueuedOperation): string {
  const { wire, syncStatus, lastError, localSequence, retryCount, serverResult } = item;
  const { operationType, objectId, payload, baseVersion, createdAt } = wire;
  const state = `${syncStatus} ${lastError ?? serverResult?.appliedAt ?? ''} after ${retryCount} failures`;
  return `${localSequence} ${operationType} ${JSON.stringify(payload)} of ${objectId} on ${baseVersion} at ${createdAt}: ${state}`;
}
