import type { Page } from '@playwright/test';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';
import { findRefusedChains } from '../../src/offline/queue/findRefusedChains.ts';
import { operationResourceKey } from '../../src/offline/queue/operationResourceKey.ts';
import { isPhoto } from '../../src/offline/sync/selectSyncBatch.ts';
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
  for (const site of world.sites) {
    for (const login of site.logins) {
      const tab = await pressRetry(site, login);
      const queue = await listQueue(tab);
      const refused = findRefusedChains(queue);
      for (const item of queue) {
        const problem = judge(item, refused, () => hasOtherWriter(world, site, item));
        if (problem) problems.push(`${login}: ${problem}: ${describeHistory(item, queue)}`);
      }
    }
  }
  // This also finds out what tabs have stored that died over it.
  problems.push(...(await findBookErrors(world.sites.map(({ crew }) => crew))));
  for (const site of world.sites) {
    const tab = await site.crew.openTab();
    for (const login of site.logins) {
      await site.crew.signIn(tab, login);
      problems.push(...(await findForgottenWords(world, site, login, tab)));
    }
  }
  return problems;
}

async function pressRetry(site: Site, login: string): Promise<Page> {
  const [tab] = site.tabs;
  if (!tab) throw new Error('There is no tab left');
  // What is still under way comes to its end.
  await site.crew.letPass(60_000);
  await site.crew.signIn(tab, login);
  await openVaults(site);
  await runSync(tab, true);
  await prepare(tab);
  await liveThrough(site.crew, tab, 120_000);
  return tab;
}

function judge(
  item: QueuedOperation,
  refused: ReadonlySet<string>,
  hasCause: () => boolean,
): string | undefined {
  const { wire, syncStatus, lastError } = item;
  if (syncStatus === 'SYNCED' || lastError === 'OFFLINE_CANCELLED') return undefined;
  // The crew was shut out of the project for the very moment of the upload.
  if (isPhoto(item) && lastError === 'FORBIDDEN') return undefined;
  const isSettled = lastError === 'OFFLINE_HELD' || lastError === 'OFFLINE_REPLACED';
  if (isSettled || (syncStatus === 'CONFLICT' && lastError === 'STALE_WRITE')) {
    return hasCause() ? undefined : 'in conflict with nobody';
  }
  if (syncStatus === 'CONFLICT' || syncStatus === 'REJECTED') return 'refused without a reason';
  return refused.has(wire.operationId) ? undefined : 'stuck';
}

/** Somebody else has written the same thing, or the device couldn't know what had become of an earlier write. */
function hasOtherWriter({ isGentle, sites, colleagueWrites }: World, site: Site, { wire }: QueuedOperation) {
  const resource = operationResourceKey(wire);
  const writes = sites.flatMap((other) =>
    [...other.crew.entered.values()].filter(
      (item) => (other !== site || item.wire.userId !== wire.userId) && isWriteOf(resource, item),
    ),
  );
  return !isGentle || colleagueWrites.has(resource) || writes.length > 0;
}

function isWriteOf(resource: string, { wire, effects }: QueuedOperation): boolean {
  return operationResourceKey(wire) === resource || effects.some((effect) => effect.resource === resource);
}

/** Things that don't show what their user said last, though nobody else spoke and nothing was refused or discarded. */
async function findForgottenWords(
  world: World,
  site: Site,
  login: string,
  tab: Page,
): Promise<readonly string[]> {
  const words = [...site.lastWords.values()].filter((word) => word.login === login);
  const forgotten: string[] = [];
  for (const objectId of new Set(words.map((word) => word.objectId))) {
    const entries = await tab.evaluate(async (id) => {
      const listed = await window.device.listEntries(id);
      return listed.map(({ label, shown, values, write }) => ({
        label,
        shown,
        write: write(values[0] ?? null),
      }));
    }, objectId);
    for (const { label, shown, write } of entries) {
      const word = words.find((each) => each.objectId === objectId && each.label === label);
      if (word?.value === undefined || word.value === shown) continue;
      const resource = operationResourceKey(write as QueuedOperation['wire']);
      const writes = world.sites.flatMap(({ crew }) =>
        [...crew.entered.values()].filter((item) => isWriteOf(resource, item)),
      );
      const queue = new Map((await listQueue(tab)).map((item) => [item.wire.operationId, item]));
      const isUndisputed =
        !world.colleagueWrites.has(resource) &&
        writes.every(({ wire }) => {
          const { syncStatus = 'SYNCED' } = queue.get(wire.operationId) ?? {};
          return (
            world.server.store.records.users.get(wire.userId)?.login === login && syncStatus === 'SYNCED'
          );
        });
      if (isUndisputed) {
        const history = writes.map((item) => describe(queue.get(item.wire.operationId) ?? item));
        forgotten.push(
          `${login} said ${word.value} to ${label} of ${objectId}, it shows ${shown}: ${history.join('; ')}`,
        );
      }
    }
  }
  return forgotten;
}

/** The operation with all that came before and after it at the same thing. */
function describeHistory(item: QueuedOperation, queue: readonly QueuedOperation[]): string {
  const resources = [operationResourceKey(item.wire), ...item.effects.map(({ resource }) => resource)];
  const related = queue.filter(
    (other) => other !== item && resources.some((resource) => isWriteOf(resource, other)),
  );
  return [item, ...related].map(describe).join('\n  ');
}

function describe(item: QueuedOperation): string {
  const { wire, syncStatus, lastError, localSequence, retryCount, serverResult } = item;
  const { operationType, objectId, payload, baseVersion, createdAt } = wire;
  const state = `${syncStatus} ${lastError ?? serverResult?.appliedAt ?? ''} after ${retryCount} failures`;
  return `${localSequence} ${operationType} ${JSON.stringify(payload)} of ${objectId} on ${baseVersion} at ${createdAt}: ${state}`;
}
