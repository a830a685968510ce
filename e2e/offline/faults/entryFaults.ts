import type { Page } from '@playwright/test';
import { demoPassword } from '../../../server/demo/demoPassword.ts';
import { findDemoRecord } from '../../../server/findDemoRecord.ts';
import { type Crew, cabinet, liveThrough } from '../createCrew.ts';
import { expect } from '../crewTest.ts';
import { freezeAtWrite } from '../freezeTab.ts';
import { photographNoise } from '../photographNoise.ts';
import { listRequests } from '../requests.ts';
import { discard, listQueue, listStates, runSync, startScheduler } from '../tabSteps.ts';
import { type Fault, MINUTE } from './Fault.ts';

const MIB = 1024 * 1024;

/** Failures while a crew enters its work. */
export const entryFaults: readonly Fault[] = [
  ...(['before the commit', 'after the commit'] as const).map((moment) => ({
    moment: 'Photo queued',
    fault: `tab killed ${moment}`,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      await crew.comment(tab, 'before it');
      const { reached } = await freezeAtWrite(crew, tab, { moment, call: 'add', key: 'photoThumb|' });
      crew.photograph(tab).catch(() => {});
      await reached;
      await tab.close();

      const isStored = moment === 'after the commit';
      const next = await crew.continueWork();
      const [, photo] = await listQueue(next);
      const imageBytes = await next.evaluate(() => window.device.layer.countPhotoBytes());
      expect([photo !== undefined, imageBytes > 0]).toEqual([isStored, isStored]);
      expect(await crew.comment(next, 'after it')).toMatchObject({ localSequence: isStored ? 3 : 2 });
      await runSync(next);
      expect(new Set(await listStates(next))).toEqual(new Set(['SYNCED']));
    },
  })),
  {
    moment: 'Photo queued',
    fault: 'disk full at the commit',
    play: async (crew) => {
      const limitDisk = await controlDisk(crew, 1.5 * MIB);
      const tab = await crew.startWork();
      await crew.photograph(tab);
      await crew.comment(tab, 'before it');
      const before = await listQueue(tab);
      await expect(photographNoise(crew, tab)).rejects.toThrow('OFFLINE_QUOTA');
      expect(await listQueue(tab)).toEqual(before);
      await limitDisk(undefined);
      await photographNoise(crew, tab);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Work queued',
    fault: 'disk full until the photos are delivered',
    play: async (crew) => {
      await controlDisk(crew, 5 * MIB);
      let tab = await crew.startWork();
      await photographNoise(crew, tab);
      await crew.photograph(tab);
      await crew.comment(tab, 'behind the photos');
      await fillDisk(tab);
      await expect(crew.comment(tab, 'too much')).rejects.toThrow('OFFLINE_QUOTA');
      await tab.close();
      tab = await crew.openTab();
      await crew.signIn(tab, 'crew1');
      await runSync(tab);
      expect(crew.project.appliedOperations.size).toBe(3);
      expect(await tab.evaluate(() => window.device.layer.countPhotoBytes())).toBe(0);
      await crew.comment(tab, 'there is room again');
      await runSync(tab);
      expect(new Set(await listStates(tab))).toEqual(new Set(['SYNCED']));
    },
  },
  {
    moment: 'Disk full',
    fault: 'a photo is discarded',
    play: async (crew) => {
      await controlDisk(crew, 5 * MIB);
      const tab = await crew.startWork();
      await photographNoise(crew, tab);
      const [photo] = await listQueue(tab);
      await fillDisk(tab);
      await discard(tab, photo);
      expect(await tab.evaluate(() => window.device.layer.countPhotoBytes())).toBe(0);
      expect(await listQueue(tab)).toEqual([]);
      crew.entered.clear();
    },
  },
  {
    moment: 'Disk full',
    fault: 'the data that caused a conflict has yet to be downloaded',
    play: async (crew) => {
      await controlDisk(crew, 5 * MIB);
      const tab = await crew.startWork();
      const refused = await crew.enter(tab, cabinet(crew.project), 'CASSETTES', 7);
      await tab.evaluate(
        (id) =>
          window.device.layer.patchOperation(id, {
            syncStatus: 'CONFLICT',
            lastError: 'STALE_WRITE',
            awaitsRenewal: true,
          }),
        refused?.wire.operationId ?? '',
      );
      await fillDisk(tab);
      const requests = listRequests(tab);
      for (let runs = 0; runs < 3; runs += 1) await runSync(tab);
      expect(requests.filter((path) => path.endsWith('/offline/package'))).toEqual([]);
    },
  },
  {
    moment: 'Disk full',
    fault: 'a photo was given up during an outage, and the user does nothing',
    play: async (crew) => {
      await controlDisk(crew, 5 * MIB);
      const tab = await crew.startWork();
      await photographNoise(crew, tab);
      crew.server.testControls.injectFault({
        path: '/upload$',
        times: 5,
        what: { type: 'REFUSE', status: 503 },
      });
      for (let tries = 0; tries < 5; tries += 1) await runSync(tab, true);
      await fillDisk(tab);
      await startScheduler(tab);
      await liveThrough(crew, tab, MINUTE);
      expect(await tab.evaluate(() => window.device.layer.countPhotoBytes())).toBe(0);
    },
  },
  {
    moment: 'Disk full',
    fault: 'another user takes over the device',
    play: async (crew) => {
      await controlDisk(crew, 5 * MIB);
      const tab = await crew.startWork();
      await photographNoise(crew, tab);
      await fillDisk(tab);
      await tab.evaluate(() => window.device.layer.switchDeviceSession(crypto.randomUUID()));
      const next = await crew.continueWork();
      expect(await next.evaluate(() => window.device.layer.getVaultUserId())).toBe('');
    },
  },
  ...(['goes to', 'is back from'] as const).map((event) => ({
    moment: 'Disk full',
    fault: `one project ${event} the trash while photos of another are queued`,
    play: async (crew: Crew) => {
      const { testControls, store } = crew.server;
      await controlDisk(crew, 5 * MIB);
      const tab = await crew.startWork();
      await tab.evaluate(() => window.device.takeAlong('Feldstraße'));
      const other = findDemoRecord(store.records.projects, 'name', 'Feldstraße');
      await crew.comment(tab, 'in the other project', cabinet(other));
      if (event === 'is back from') {
        testControls.trashProject(other.id);
        await runSync(tab);
      }
      await photographNoise(crew, tab);
      await fillDisk(tab);
      if (event === 'is back from') testControls.restoreProject(other.id);
      else testControls.trashProject(other.id);
      await runSync(tab);
      expect(await tab.evaluate(() => window.device.layer.countPhotoBytes())).toBe(0);
      if (event === 'goes to') testControls.restoreProject(other.id);
      await runSync(tab, true);
      expect(new Set(await listStates(tab))).toEqual(new Set(['SYNCED']));
    },
  })),
  {
    moment: 'Disk full',
    fault: 'the project whose photos fill the disk is back from the trash',
    play: async (crew) => {
      const { testControls } = crew.server;
      const limitDisk = await controlDisk(crew, 5 * MIB);
      const tab = await crew.startWork();
      await photographNoise(crew, tab);
      testControls.trashProject(crew.project.id);
      await runSync(tab);
      await fillDisk(tab);
      testControls.restoreProject(crew.project.id);
      await runSync(tab);
      expect(await tab.evaluate(() => window.device.layer.getSyncState().error)).toBe('OFFLINE_QUOTA');
      await limitDisk(undefined);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
      expect(await tab.evaluate(() => window.device.layer.getSyncState().error)).toBeNull();
    },
  },
  {
    moment: 'Two windows',
    fault: 'both change the same item simultaneously',
    play: async (crew) => {
      const first = await crew.startWork();
      const second = await crew.continueWork();
      const kvz = cabinet(crew.project);
      const queued = await Promise.all([
        crew.enter(first, kvz, 'CASSETTES', 7),
        crew.enter(second, kvz, 'CASSETTES', 8),
      ]);
      const [earlier, later] = queued.sort((a, b) => (a?.localSequence ?? 0) - (b?.localSequence ?? 0));
      expect([earlier?.localSequence, later?.localSequence]).toEqual([1, 2]);
      expect(later?.wire.dependsOn).toEqual([earlier?.wire.operationId]);
      await runSync(second);
      expect(await listStates(first)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
  ...([undefined, 'crew2'] as const).map((nextUser) => ({
    moment: 'Between reading the queue and queueing',
    fault: nextUser ? 'another user signs in' : 'the vault is locked',
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      await tab.evaluate(
        ([login, password]) => {
          const { encrypt } = SubtleCrypto.prototype;
          SubtleCrypto.prototype.encrypt = async function (...input) {
            SubtleCrypto.prototype.encrypt = encrypt;
            if (login) await window.device.signIn(login, password);
            else window.device.layer.lockVault();
            return await encrypt.apply(this, input);
          };
        },
        [nextUser, demoPassword] as const,
      );
      await expect(crew.enter(tab, cabinet(crew.project), 'CASSETTES', 7)).rejects.toThrow('OFFLINE_LOCKED');
      for (const login of ['crew1', 'crew2']) {
        await crew.signIn(tab, login);
        expect(await listQueue(tab)).toEqual([]);
      }
    },
  })),
  {
    moment: 'Space for packages used up',
    fault: 'an item is checked',
    play: async (crew) => {
      const tab = await crew.startWork();
      expect(await fillWithPackages(tab, crew.project.id)).toBe('OFFLINE_QUOTA');
      await crew.enter(tab, cabinet(crew.project), 'END_CAPS', true);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
    },
  },
];

/**
 * Limits the browser's storage. Returns a function that changes the limit, or removes it if called with undefined.
 */
async function controlDisk({ context, server }: Crew, firstSize: number) {
  const session = await context.newCDPSession(await context.newPage());
  const limitDisk = async (quotaSize: number | undefined) => {
    await session.send('Storage.overrideQuotaForOrigin', {
      origin: server.address,
      ...(quotaSize !== undefined && { quotaSize }),
    });
  };
  await limitDisk(firstSize);
  return limitDisk;
}

/** Fills the storage until not even the smallest record fits. */
async function fillDisk(tab: Page): Promise<void> {
  await tab.evaluate(async () => {
    const database = await new Promise<IDBDatabase>((resolve) => {
      const opening = indexedDB.open('filler');
      opening.onupgradeneeded = () => opening.result.createObjectStore('noise', { autoIncrement: true });
      opening.onsuccess = () => resolve(opening.result);
    });
    const add = (bytes: number) =>
      new Promise<boolean>((resolve) => {
        const transaction = database.transaction('noise', 'readwrite');
        transaction.objectStore('noise').add(crypto.getRandomValues(new Uint8Array(bytes)));
        transaction.oncomplete = () => resolve(true);
        transaction.onabort = () => resolve(false);
      });
    for (const bytes of [65_536, 16_384, 4096, 1024, 256, 64, 16]) while (await add(bytes));
  });
}

/** Stores copies of a project under new ids until one is refused. Returns the error. */
function fillWithPackages(tab: Page, projectId: string): Promise<string> {
  return tab.evaluate(async (id) => {
    const { layer } = window.device;
    const stored = await layer.readVaultRecord('package', id);
    if (!stored) return 'There is no package';
    for (const megabytes of [14, 14, 8, 4, 1, 1, 1]) {
      const text = 'x'.repeat(megabytes * 1024 * 1024);
      const comment = { id: stored.user.id, author: { name: '' }, createdAt: stored.issuedAt, text };
      const project = { ...stored.project, id: crypto.randomUUID() };
      try {
        await layer.storePackage({ ...stored, project, comments: [comment] });
      } catch (failure) {
        return String((failure as Error).message);
      }
    }
    return 'There is still room';
  }, projectId);
}
