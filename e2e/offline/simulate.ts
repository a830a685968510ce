import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, Page } from '@playwright/test';
import { listFieldEntries } from '../../dev/offline/listFieldEntries.ts';
import { findDemoRecord } from '../../server/findDemoRecord.ts';
import { found } from '../../server/Refusal.ts';
import type { ProjectRecord } from '../../server/records/project.ts';
import type { StartedServer } from '../../server/startServer.ts';
import { TestClient } from '../../server/TestClient.ts';
import { packageView } from '../../server/views/packageView.ts';
import type { FieldWrite } from '../../src/field-work/workspace/FieldWrite.ts';
import type { QueuedOperation, StoredPackage } from '../../src/offline/offlineTypes.ts';
import { findCableOfEnd, statedValues } from '../../src/offline/packages/findStoredValues.ts';
import { hasServerRefused, isArchivedCancelled } from '../../src/offline/queue/classifyOperation.ts';
import { listChanged } from '../../src/offline/queue/listChanged.ts';
import { operationResourceKey } from '../../src/offline/queue/operationResourceKey.ts';
import { isTabGone } from './createCrew.ts';
import { createRandom, type Random } from './createRandom.ts';
import { addTab, createSite, openVaults, type Site } from './createSite.ts';
import { gentleDisturbances, roughDisturbances } from './disturbances.ts';
import type { Write } from './findUnseenReplacements.ts';
import { freeze } from './freezeTab.ts';
import { beginSync, discard, listQueue, prepare, refreshPackage, runSync } from './tabSteps.ts';

export interface SimulationTerms {
  readonly seed: number;
  readonly length: number;
  /**
   * Whether no connection breaks, no tab dies and no request times out, so that the device always learns what
   * became of its work.
   */
  readonly isGentle: boolean;
  readonly server: StartedServer;
  readonly browser: Browser;
}

export interface World extends SimulationTerms {
  readonly random: Random;
  readonly project: ProjectRecord;
  /** The objects at which a user works: few enough that writes build on each other. */
  readonly findObjectIds: (login: string) => readonly string[];
  readonly sites: readonly Site[];
  readonly colleague: TestClient;
  /** Changes by the colleague in the office. */
  readonly officeWrites: Write[];
  /** The operations that users have chosen to discard. */
  readonly discarded: QueuedOperation[];
  readonly steps: string[];
  readonly underWay: Promise<void>[];
  /** Errors that no injected failure explains. */
  readonly surprises: string[];
}

type Step = readonly [share: number, play: (world: World, site: Site, tab: Page) => Promise<unknown>];

const SECOND = 1000;
const PROJECTS = ['Auenviertel', 'Feldstraße', 'Erlengrund'];
const OBJECTS: Readonly<Record<string, readonly string[]>> = {
  crew1: ['M1', 'KVz 1'],
  crew2: ['PoP Aue', 'KVz 3'],
  crew3: ['M4', 'KVz 5'],
};

/**
 * Simulates several users in several tabs of two browsers, a colleague in the office, and failures of all kinds.
 */
export async function simulate(terms: SimulationTerms): Promise<World> {
  const { seed, length, isGentle, server, browser } = terms;
  // Removes most projects that no user works in, since the devices would spend most of the time downloading them.
  const { projects } = server.store.records;
  for (const { id, name } of projects.values()) if (!PROJECTS.includes(name)) projects.delete(id);
  const sites = [
    await createSite(browser, server, ['crew1', 'crew2']),
    await createSite(browser, server, ['crew3']),
  ];
  const project = findDemoRecord(projects, 'name', 'Auenviertel');
  const world: World = {
    ...terms,
    ...{ project, sites, officeWrites: [], discarded: [], steps: [], surprises: [], underWay: [] },
    random: createRandom(seed),
    // Unless the simulation is gentle, the users also work at each other's objects.
    findObjectIds: (login) =>
      (isGentle ? (OBJECTS[login] ?? []) : Object.values(OBJECTS).flat()).map((name) =>
        findObjectId(project, name),
      ),
    colleague: await TestClient.signedIn(server.address, 'office'),
  };
  const steps = isGentle ? gentleSteps : [...gentleSteps, ...roughSteps];
  const shares = steps.flatMap((step) => Array.from({ length: step[0] }, () => step));
  while (world.steps.length < length) {
    const site = world.random.pick(world.sites);
    const [, play] = world.random.pick(shares);
    await playStep(world, site, play);
  }
  server.testControls.calm();
  for (const { crew, tabs } of sites) await crew.letPass(120 * SECOND, [...tabs]);
  for (const [number, ending] of world.underWay.entries()) {
    const isLate = wait(30 * SECOND, 'late', { ref: false });
    if ((await Promise.race([ending, isLate])) === 'late') {
      world.surprises.push(`never ended: ${world.steps[number]}`);
    }
  }
  return world;
}

async function playStep(world: World, site: Site, play: Step[1]): Promise<void> {
  const { random, sites, steps, underWay } = world;
  if (site.tabs.size === 0) await addTab(site).catch((failure) => noteFailure(world, failure));
  const tabs = [...site.tabs];
  const tab = random.pick(tabs);
  steps.push(`site ${sites.indexOf(site)} tab ${tabs.indexOf(tab)} (${site.login}): ${play.name}`);
  const ending = play(world, site, tab).then(
    () => undefined,
    (failure) => noteFailure(world, failure),
  );
  underWay.push(ending);
  // Unless the simulation is gentle, users don't wait for one step to end before they start the next.
  if (world.isGentle) await ending;
  else if (random.chance(0.7)) await Promise.race([ending, wait(SECOND)]);
  if (random.chance(0.3)) await openVaults(site).catch((failure) => noteFailure(world, failure));
}

/** Errors that an injected failure or another tab can cause in a step. */
const EXPECTED = [
  /There is no /,
  /OFFLINE_(LOCKED|SYNC_BUSY|ACCOUNT_MISMATCH|ACCESS_REVOKED|PACKAGE_MISSING|LOGIN_REQUIRED|LEASE_EXPIRED|RESPONSE_INVALID)/,
  /PROJECT_DELETED|PHOTO_CANCEL_RECONCILE|UPLOAD_TOO_LARGE|NETWORK_ERROR|SERVER_ERROR|RATE_LIMITED|UNAUTHORIZED|CSRF_INVALID|NOT_FOUND|FORBIDDEN/,
];

function noteFailure({ steps, surprises }: World, failure: unknown): void {
  const text = failure instanceof Error ? failure.message : String(failure);
  if (isTabGone(failure) || EXPECTED.some((expected) => expected.test(text))) return;
  surprises.push(`around step ${steps.length}: ${text}`);
}

const gentleSteps: readonly Step[] = [
  [50, enterValues],
  [4, comment],
  [4, photograph],
  [2, removePhoto],
  [2, discardSomething],
  [4, decide],
  [4, enterAnew],
  [1, retryRefused],
  [12, synchronise],
  [4, refresh],
  [6, openObject],
  [1, prepareAll],
  [1, purge],
  [1, lockVaults],
  [3, changeUser],
  [6, disturbGently],
  [1, trashProject],
  [1, withdrawAccess],
  [6, giveBackProject],
  [3, writeOnline],
  [4, waitAWhile],
];

const roughSteps: readonly Step[] = [
  [6, disturbRoughly],
  [4, killTab],
  [2, freezeTab],
  [3, loseNetwork],
  [4, letTimePass],
  [1, endSession],
];

function findObjectId({ kvz, muffen, pops }: ProjectRecord, name: string): string {
  const isNamed = (object: { number?: string; designation?: string }) =>
    [object.number, object.designation].includes(name);
  const object = [...kvz.values(), ...muffen.values(), ...pops.values()].find(isNamed);
  if (!object) throw new Error(`There is no ${name}`);
  return object.id;
}

async function enterValues({ random, findObjectIds }: World, { crew, login, tabs }: Site) {
  const enter = async (tab: Page) => {
    const objectId = random.pick(findObjectIds(login));
    const entries = await tab.evaluate(async (id) => {
      const listed = await window.device.listEntries(id);
      return listed.map(({ label, values }) => ({ label, values }));
    }, objectId);
    const { label, values } = pickEntry(random, entries);
    await crew.enter(tab, objectId, label, random.pick(values));
    // Users also correct themselves.
    if (random.chance(0.2)) await crew.enter(tab, objectId, label, random.pick(values));
  };
  const speakers = Array.from({ length: random.pick([1, 1, 2, 3]) }, () => random.pick([...tabs]));
  for (const result of await Promise.allSettled(speakers.map(enter))) {
    if (result.status === 'rejected') throw result.reason;
  }
}

/**
 * Often picks an entry of VK 1, a cable between M1 and KVz 1: its ends share a drum, and its marker at the closure
 * increments the version of its direction there.
 */
function pickEntry<Entry extends { readonly label: string }>(
  { pick, chance }: Random,
  entries: readonly Entry[],
): Entry {
  const entangled = entries.filter(({ label }) => label.startsWith('VK 1 Lindenallee'));
  return pick(entangled.length > 0 && chance(0.6) ? entangled : entries);
}

async function comment({ random, findObjectIds, steps }: World, { crew, login }: Site, tab: Page) {
  await crew.comment(tab, `note ${steps.length}`, random.pick(findObjectIds(login)));
}

async function photograph({ random, findObjectIds }: World, { crew, login }: Site, tab: Page) {
  await crew.photograph(tab, random.pick(findObjectIds(login)));
}

async function removePhoto({ random }: World, { crew }: Site, tab: Page) {
  const photos = (await listQueue(tab)).filter(
    ({ wire, syncStatus }) => wire.operationType === 'PHOTO_UPLOAD' && syncStatus === 'SYNCED',
  );
  if (photos.length > 0) await crew.removePhoto(tab, random.pick(photos));
}

async function discardSomething(world: World, _: Site, tab: Page) {
  const waiting = (await listQueue(tab)).filter(({ syncStatus }) => syncStatus !== 'SYNCED');
  await discardOneOf(world, tab, waiting);
}

/** The user reads the card of a refused operation and discards it. */
async function decide(world: World, _: Site, tab: Page) {
  await discardOneOf(world, tab, await listRefused(tab));
}

async function discardOneOf({ random, discarded }: World, tab: Page, choice: readonly QueuedOperation[]) {
  if (choice.length === 0) return;
  const operation = random.pick(choice);
  discarded.push(operation);
  await discard(tab, operation);
}

/** The user refreshes the data and enters a refused value again while its card is still open. */
async function enterAnew(world: World, { crew, login }: Site, tab: Page) {
  const { random, project, findObjectIds } = world;
  const refused = await listRefused(tab);
  if (refused.length === 0) return;
  const operation = random.pick(refused);
  const said = listChanged(operation);
  await refreshPackage(tab, project.id);
  const stored = readPackage(world);
  const entries = findObjectIds(login).flatMap((objectId) =>
    listFieldEntries(stored, [], objectId).flatMap(({ label, values, write }) =>
      values
        .filter((value) => {
          const written = write(value);
          const stated = statedValues(written);
          const isSameRecord = operationResourceKey(written) === operationResourceKey(operation.wire);
          return isSameRecord && said.every(([name, word]) => stated[name] === word);
        })
        .map((value) => [objectId, label, value] as const),
    ),
  );
  if (entries.length > 0) await crew.enter(tab, ...random.pick(entries));
}

async function retryRefused({ random, project }: World, _: Site, tab: Page) {
  const refused = await listRefused(tab);
  if (refused.length === 0) return;
  const { operationId } = random.pick(refused).wire;
  await tab.evaluate((ids) => window.device.layer.retryQueuedOperation(...ids), [
    operationId,
    project.id,
  ] as const);
}

async function listRefused(tab: Page): Promise<QueuedOperation[]> {
  return (await listQueue(tab)).filter(isOpenRefusal);
}

/** Whether the operation is shown on a card that waits for a decision. */
export function isOpenRefusal(operation: QueuedOperation): boolean {
  return hasServerRefused(operation) && !isArchivedCancelled(operation);
}

async function synchronise({ random }: World, _: Site, tab: Page) {
  await runSync(tab, random.chance(0.3));
}

async function refresh({ project }: World, _: Site, tab: Page) {
  await refreshPackage(tab, project.id);
}

/** Opening the page of an object refreshes its data in the background. */
async function openObject({ random, project, findObjectIds }: World, { login }: Site, tab: Page) {
  const objectId = random.pick(findObjectIds(login));
  await tab.evaluate(([id, recordId]) => window.device.layer.renewInBackground(id, [recordId]), [
    project.id,
    objectId,
  ] as const);
}

async function prepareAll(_: World, __: Site, tab: Page) {
  await prepare(tab);
}

async function purge(_: World, __: Site, tab: Page) {
  await tab.evaluate(() => window.device.layer.purgeSyncedOperations());
}

async function lockVaults(_: World, __: Site, tab: Page) {
  await tab.evaluate(() => window.device.layer.lockVault(true));
}

async function changeUser({ random, project }: World, site: Site, tab: Page) {
  if (random.chance(0.5)) await tab.evaluate(() => window.device.signOut());
  const login = random.pick(site.logins);
  site.login = login;
  await site.crew.signIn(tab, login);
  await tab.evaluate((name) => window.device.takeAlong(name), project.name);
  await openVaults(site);
}

async function disturbGently({ random, server }: World) {
  random.pick(gentleDisturbances)(server.testControls, random);
}

async function disturbRoughly({ random, server }: World) {
  random.pick(roughDisturbances)(server.testControls, random);
}

async function trashProject({ server, project }: World) {
  server.testControls.trashProject(project.id);
}

async function withdrawAccess({ server, project }: World, { login }: Site) {
  server.testControls.withdrawAccess(project.id, login);
}

async function giveBackProject(world: World, _: Site, tab: Page) {
  openProject(world);
  await prepare(tab);
}

export function openProject({ server, project, sites }: World): void {
  server.testControls.restoreProject(project.id);
  for (const login of sites.flatMap(({ logins }) => logins))
    server.testControls.giveAccess(project.id, login);
}

async function writeOnline(world: World) {
  const { random, project, colleague, officeWrites } = world;
  const stored = readPackage(world);
  const cabinetId = findObjectId(project, random.pick(['KVz 1', 'KVz 3']));
  const { write, values } = pickEntry(random, listFieldEntries(stored, [], cabinetId));
  const written = write(random.pick(values));
  const [path, body] = onlineRequest(stored, written);
  const { baseVersion: version } = written;
  const answer = await colleague.send('PATCH', `/projects/${project.id}/${path}`, { ...body, version });
  if (answer.status !== 200) return;
  const { id: userId } = findDemoRecord(world.server.store.records.users, 'login', 'office');
  const { createdAt: at } = found(
    project.activity.findLast(({ actorId, objectId }) => actorId === userId && objectId === answer.body.id),
  );
  officeWrites.push({ at, wire: { ...written, userId } });
}

function onlineRequest(stored: StoredPackage, { objectId, operationType, payload }: FieldWrite) {
  switch (operationType) {
    case 'KVZ_CHECKLIST':
      return [`kvz/${objectId}/checklist/${payload.code}`, { completed: payload.completed }] as const;
    case 'KVZ_CASSETTES': {
      const { plannedCassettes } = found(stored.snapshots.find(({ id }) => id === objectId)).data;
      return [
        `kvz/${objectId}/cassettes`,
        { plannedCassettes, installedCassettes: payload.installed },
      ] as const;
    }
    default: {
      const cable = found(findCableOfEnd(stored, objectId));
      const { side } = found(cable.ends.find(({ id }) => id === objectId));
      return [`cables/${cable.id}/ends/${side}`, payload] as const;
    }
  }
}

/** The project's package as the server would send it now. */
export function readPackage({ server: { store }, project }: Pick<World, 'server' | 'project'>) {
  return packageView(store, project, findDemoRecord(store.records.users, 'login', 'office'), undefined);
}

async function waitAWhile({ random }: World) {
  await wait(random.next() * 200);
}

const freezing = new WeakSet<Page>();

async function killTab(world: World, site: Site, tab: Page) {
  beginSync(tab);
  enterValues(world, { ...site, tabs: new Set([tab]) }).catch((failure) => noteFailure(world, failure));
  await wait(world.random.next() * 60);
  site.tabs.delete(tab);
  await tab.close();
  await addTab(site);
}

async function freezeTab({ random }: World, site: Site, tab: Page) {
  if (freezing.has(tab)) return;
  freezing.add(tab);
  const others = [...site.tabs].filter((other) => other !== tab);
  beginSync(tab);
  await wait(random.next() * 60);
  const frozen = await Promise.race([freeze(site.crew, tab), waitForEnd(tab)]);
  if (!frozen) return;
  try {
    await Promise.race([site.crew.letPass(60 * SECOND, others), wait(500)]);
    for (const other of others) beginSync(other);
    await wait(random.next() * 100);
  } finally {
    await frozen.wake(60 * SECOND);
    freezing.delete(tab);
  }
}

function waitForEnd(tab: Page): Promise<undefined> {
  return new Promise((resolve) => {
    tab.once('close', () => resolve(undefined));
  });
}

async function loseNetwork({ random }: World, { crew }: Site) {
  try {
    await crew.context.setOffline(true);
    await wait(random.next() * 300);
  } finally {
    // The call fails if a tab closes at this moment, and the other tabs would stay offline.
    const comeBack = () => crew.context.setOffline(false);
    await comeBack().catch(comeBack).catch(comeBack);
  }
}

async function letTimePass({ random }: World, { crew, tabs }: Site) {
  await crew.letPass(random.pick([5, 15, 60, 600]) * SECOND, [...tabs]);
}

async function endSession({ server }: World, { login }: Site) {
  server.testControls.endSession(login);
}
