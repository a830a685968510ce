import type { Page } from '@playwright/test';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';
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
      const withdrawn = listWithdrawnChains(world.book, queue, [...site.crew.entered.values()]);
      for (const item of queue) {
        const problem = judge(item, refused, withdrawn, () => hasOtherWriter(world, item, queue));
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
  await site.crew.signIn(tab, login);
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
  withdrawn: ReadonlySet<string>,
  hasCause: () => boolean,
): string | undefined {
  const { wire, syncStatus, lastError } = item;
  if (syncStatus === 'SYNCED' || lastError === 'OFFLINE_CANCELLED') return undefined;
  // The crew was shut out of the project for the very moment of the upload.
  if (isPhoto(item) && lastError === 'FORBIDDEN') return undefined;
  const isSettled = lastError === 'OFFLINE_HELD' || lastError === 'OFFLINE_REPLACED';
  if (isSettled && withdrawn.has(wire.operationId)) return undefined;
  if (isSettled || (syncStatus === 'CONFLICT' && lastError === 'STALE_WRITE')) {
    return hasCause() ? undefined : 'in conflict with nobody';
  }
  if (syncStatus === 'CONFLICT' || syncStatus === 'REJECTED') return 'refused without a reason';
  return refused.has(wire.operationId) ? undefined : 'stuck';
}

/**
 * What its user has discarded, or said anew at the other end of the cable, whose delivery doesn't wait for this one. Whatever
 * builds on such an entry is entered anew.
 */
function listWithdrawnChains(
  book: Book,
  queue: readonly QueuedOperation[],
  entered: readonly QueuedOperation[],
): ReadonlySet<string> {
  const withdrawn = new Set<string>();
  for (const { wire, lastError, localSequence } of queue) {
    const [, drum] = book.listWritten(wire);
    const isOvertaken = entered.some(
      (other) =>
        other.wire.userId === wire.userId &&
        other.wire.objectId !== wire.objectId &&
        other.localSequence > localSequence &&
        drum !== undefined &&
        book.listWritten(other.wire).includes(drum),
    );
    const isAfter = wire.dependsOn.some((id) => withdrawn.has(id));
    if (isAfter || isOvertaken || lastError === 'OFFLINE_CANCELLED') withdrawn.add(wire.operationId);
  }
  return withdrawn;
}

/** Somebody else has written the same thing, or the device couldn't know what had become of an earlier write. */
function hasOtherWriter(
  { isGentle, sites, book }: World,
  { wire }: QueuedOperation,
  queue: readonly QueuedOperation[],
): boolean {
  // What waits for one in conflict is in it, too.
  const awaited = new Set([wire.operationId]);
  for (const other of queue.toReversed()) {
    if (awaited.has(other.wire.operationId)) for (const id of other.wire.dependsOn) awaited.add(id);
  }
  const written = queue.flatMap((other) =>
    awaited.has(other.wire.operationId) ? book.listWritten(other.wire) : [],
  );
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
