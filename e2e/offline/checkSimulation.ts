import type { Page } from '@playwright/test';
import { sentOperations } from '../../server/operations/applyOperation.ts';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';
import { findStoredValues, statedValues } from '../../src/offline/packages/findStoredValues.ts';
import { findRefusedChains } from '../../src/offline/queue/findRefusedChains.ts';
import { listChanged } from '../../src/offline/queue/listChanged.ts';
import { listDiscardedWith } from '../../src/offline/queue/listDiscardedWith.ts';
import { operationResourceKey } from '../../src/offline/queue/operationResourceKey.ts';
import { isPhoto } from '../../src/offline/sync/selectSyncBatch.ts';
import { liveThrough } from './createCrew.ts';
import { openVaults, type Site } from './createSite.ts';
import { findBookErrors } from './findBookErrors.ts';
import { findUnseenReplacements, listDelivered, memberOf, type Write } from './findUnseenReplacements.ts';
import { isOpenRefusal, openProject, readPackage, type World } from './simulate.ts';
import { listQueue, prepare, runSync } from './tabSteps.ts';

/**
 * Ends all failures, lets each user sign in and retry once, and returns a list of problems. Each entry must have
 * arrived, be shown on a card, or have been discarded or entered again by its user. No value may have been replaced
 * unseen.
 */
export async function checkSimulation(world: World): Promise<string[]> {
  const { server, project, sites, officeWrites } = world;
  server.testControls.calm();
  server.testControls.holdPhotos(null);
  openProject(world);
  const problems = [...world.surprises];
  for (const site of sites) {
    for (const login of site.logins) {
      const queue = await listQueue(await pressRetry(site, login));
      const judge = createJudge(world, site, queue);
      for (const item of queue) {
        const problem = judge(item);
        if (problem) problems.push(`${login}: ${problem}: ${describeHistory(item, queue)}`);
      }
    }
  }
  // Also completes `crew.entered`, which is read below, with entries whose tab was closed while it stored them.
  problems.push(...(await findBookErrors(sites.map(({ crew }) => crew))));
  const entered = new Map(sites.flatMap(({ crew }) => [...crew.entered]));
  problems.push(...findUnseenReplacements(project, [...listDelivered(project, entered), ...officeWrites]));
  return problems;
}

async function pressRetry(site: Site, login: string): Promise<Page> {
  const [tab] = site.tabs;
  if (!tab) throw new Error('There is no tab left');
  // Requests still in flight finish or time out.
  await site.crew.letPass(60_000);
  // A sync run that began before the sign-in may find the old session expired and lock the vault. A second sign-in
  // opens it again.
  await site.crew.signIn(tab, login).catch(() => site.crew.signIn(tab, login));
  await openVaults(site);
  // A retry during a sync run would be ignored, so wait for its end.
  await liveThrough(site.crew, tab, 15_000);
  await runSync(tab, true);
  await prepare(tab);
  // On a busy machine, the simulated time passes faster than answers arrive.
  for (let turn = 0; turn < 4; turn += 1) {
    await liveThrough(site.crew, tab, 120_000);
    const queue = await listQueue(tab);
    const refused = findRefusedChains(queue);
    if (queue.every(({ wire, syncStatus }) => syncStatus === 'SYNCED' || refused.has(wire.operationId)))
      break;
  }
  return tab;
}

/** Returns a function that describes what is wrong with an operation, or returns undefined if it is fine. */
function createJudge(world: World, { crew }: Site, queue: readonly QueuedOperation[]) {
  const { project, discarded, officeWrites } = world;
  const known = new Map([...crew.entered, ...queue.map((item) => [item.wire.operationId, item] as const)]);
  const entered = [...known.values()].sort((a, b) => a.localSequence - b.localSequence);
  // The operations as they were before any was discarded, to find those that were discarded along with others.
  const undecided = entered.map((item) => ({ ...item, syncStatus: 'PENDING', lastError: null }) as const);
  const letGo = listWithCompany(discarded, undecided);
  const onCards = listWithCompany(queue.filter(isOpenRefusal), queue);
  const writes = [...listDelivered(project, known), ...officeWrites];
  const present = readPackage(world);

  function listMembers({ wire }: Pick<Write, 'wire'>): string[] {
    return Object.keys(statedValues(wire)).map((name) => memberOf(project, wire, name));
  }

  /**
   * Whether each value of the operation was entered again or changed by the same user later, or has been on the
   * server.
   */
  function isEnteredAgain(item: QueuedOperation): boolean {
    const later = entered.filter(({ localSequence }) => localSequence > item.localSequence);
    // The tab may have been closed while it stored the new entry, which was then delivered and removed from the
    // queue.
    const unseen = [...sentOperations(project)].flatMap(([id, wire]) => (known.has(id) ? [] : [{ wire }]));
    const ownWords = [...later, ...unseen].filter(({ wire }) => wire.userId === item.wire.userId);
    return listChanged(item).every(([name, value]) => {
      const member = memberOf(project, item.wire, name);
      const isOfMember = ({ wire }: Pick<Write, 'wire'>) => memberOf(project, wire, name) === member;
      const says = ({ wire }: Pick<Write, 'wire'>) => statedValues(wire)[name] === value;
      const changes = (other: Pick<Write, 'wire' | 'seen'>) =>
        listChanged(other).some(([changed]) => changed === name);
      return (
        ownWords.some((other) => isOfMember(other) && (says(other) || changes(other))) ||
        findStoredValues(present, item.wire)?.[name] === value ||
        writes.some((other) => isOfMember(other) && (says(other) || other.seen?.[name] === value))
      );
    });
  }

  /**
   * Whether the operation's conflict may have a cause: a write by another user, or a discarded operation, which may
   * have been delivered nevertheless.
   */
  function hasOpponent(item: QueuedOperation): boolean {
    // Always possible, since markers of the same cable increment the direction's version, too.
    if (item.wire.operationType === 'MUFFE_DIRECTION') return true;
    const opponents = [
      ...writes.filter(({ wire }) => wire.userId !== item.wire.userId),
      ...entered.filter(({ wire }) => letGo.has(wire.operationId)),
    ];
    const members = listMembers(item);
    return opponents.some((other) => listMembers(other).some((member) => members.includes(member)));
  }

  return (item: QueuedOperation): string | undefined => {
    const { wire, syncStatus, lastError } = item;
    if (syncStatus === 'SYNCED') return undefined;
    if (lastError === 'OFFLINE_CANCELLED')
      return letGo.has(wire.operationId) ? undefined : 'discarded, but not by its user';
    if (lastError === 'OFFLINE_REPLACED')
      return isEnteredAgain(item) ? undefined : 'replaced, but not entered again';
    if (!isOpenRefusal(item))
      return onCards.has(wire.operationId) ? undefined : 'neither delivered nor on a card';
    if (lastError === 'STALE_WRITE') return hasOpponent(item) ? undefined : 'in conflict without a cause';
    // The crew had no access to the project at the moment of the upload.
    return isPhoto(item) && lastError === 'FORBIDDEN' ? undefined : 'refused without a reason';
  };
}

/** Ids of the operations and of those that are discarded along with them. */
function listWithCompany(
  operations: readonly QueuedOperation[],
  queue: readonly QueuedOperation[],
): ReadonlySet<string> {
  const all = operations.flatMap((operation) => [operation, ...listDiscardedWith(queue, operation)]);
  return new Set(all.map(({ wire }) => wire.operationId));
}

/** Describes the operation and all others in the queue that affect the same records. */
function describeHistory(item: QueuedOperation, queue: readonly QueuedOperation[]): string {
  const touched = listTouched(item);
  const related = queue.filter(
    (other) => other !== item && listTouched(other).some((resource) => touched.includes(resource)),
  );
  return [item, ...related].map(describe).join('\n  ');
}

function listTouched({ wire, effects }: QueuedOperation): string[] {
  return [operationResourceKey(wire), ...effects.map(({ resource }) => resource)];
}

function describe(item: QueuedOperation): string {
  const { wire, syncStatus, lastError, localSequence, retryCount, serverResult } = item;
  const { operationType, objectId, payload, baseVersion, createdAt } = wire;
  const state = `${syncStatus} ${lastError ?? serverResult?.appliedAt ?? ''} after ${retryCount} failures`;
  return `${localSequence} ${operationType} ${JSON.stringify(payload)} of ${objectId} on ${baseVersion} at ${createdAt}: ${state}`;
}
