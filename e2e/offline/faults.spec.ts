import type { Page, Request, Route } from '@playwright/test';
import { findDemoRecord } from '../../server/findDemoRecord.ts';
import { TestClient } from '../../server/TestClient.ts';
import { type Crew, cabinet, listQueue, listStates, liveThrough, runSync, startSync } from './createCrew.ts';
import { expect, test } from './crewTest.ts';
import { freeze, freezeAtWrite } from './freezeTab.ts';

interface Fault {
  readonly moment: string;
  readonly fault: string;
  /** Brings the fault about and tests what must hold afterwards. The books are checked after every case. */
  readonly play: (crew: Crew) => Promise<void>;
}

const MIB = 1024 * 1024;
const SECOND = 1000;
const MINUTE = 60 * SECOND;
/** What a closed tab held is free after this time. */
const LEASE = 31 * SECOND;

const faults: Fault[] = [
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
      const limitDisk = await controlDisk(crew);
      await limitDisk(1.5 * MIB);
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
    moment: 'Two windows',
    fault: 'both write the same item at once',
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
      await tab.evaluate((login) => {
        const { encrypt } = SubtleCrypto.prototype;
        SubtleCrypto.prototype.encrypt = async function (...input) {
          SubtleCrypto.prototype.encrypt = encrypt;
          if (login) await window.device.signIn(login, 'fibre-to-the-home');
          else window.device.layer.lockVault();
          return await encrypt.apply(this, input);
        };
      }, nextUser);
      await expect(crew.enter(tab, cabinet(crew.project), 'CASSETTES', 7)).rejects.toThrow('OFFLINE_LOCKED');
      for (const login of ['crew1', 'crew2']) {
        await crew.signIn(tab, login);
        expect(await listQueue(tab)).toEqual([]);
      }
    },
  })),
  {
    moment: 'Data space full of packages',
    fault: 'a tick',
    play: async (crew) => {
      const tab = await crew.startWork();
      expect(await fillWithPackages(tab, crew.project.id)).toBe('OFFLINE_QUOTA');
      await crew.enter(tab, cabinet(crew.project), 'END_CAPS', true);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Batch marked SYNCING',
    fault: 'tab killed before sending',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.enter(tab, cabinet(crew.project), 'END_CAPS', true);
      const batch = await catchRequest(crew, '/offline/batch');
      startSync(tab);
      await batch.caught;
      await tab.close();
      const next = await crew.continueWork();
      expect(await listStates(next)).toEqual(['SYNCING']);
      await crew.letPass(LEASE);
      await runSync(next);
      expect(await listStates(next)).toEqual(['SYNCED']);
    },
  },
  ...(['answer lost', 'tab killed before it is stored'] as const).map((fault) => ({
    moment: 'Batch applied',
    fault,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      await crew.enter(tab, kvz, 'END_CAPS', true);
      await crew.comment(tab, 'only once');
      const next = fault === 'answer lost' ? tab : await crew.continueWork();
      if (fault === 'answer lost') {
        crew.server.switches.disturb({ path: '/offline/batch$', what: { type: 'LOSE_ANSWER' } });
        await runSync(tab);
      } else {
        const batch = await catchRequest(crew, '/offline/batch');
        startSync(tab);
        await (await batch.caught).fetch();
        await tab.close();
      }
      expect(crew.project.appliedOperations.size).toBe(2);

      // The screen may get fresh data before the answer comes at last.
      await next.evaluate((projectId) => window.device.layer.refreshPackage(projectId), crew.project.id);
      await crew.enter(next, kvz, 'END_CAPS', false);
      await crew.letPass(LEASE);
      await runSync(next);
      expect(await listStates(next)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
      const comments = [...crew.project.comments.values()].filter(({ text }) => text === 'only once');
      expect(comments).toHaveLength(1);

      await next.evaluate((projectId) => window.device.layer.refreshPackage(projectId), crew.project.id);
      await crew.enter(next, kvz, 'END_CAPS', true);
      await runSync(next);
      expect(await listStates(next)).toEqual(['SYNCED', 'SYNCED', 'SYNCED', 'SYNCED']);
    },
  })),
  {
    moment: 'Batch answered',
    fault: 'one result missing',
    play: async (crew) => {
      const tab = await crew.startWork();
      for (const text of ['first', 'second', 'third']) await crew.comment(tab, text);
      crew.server.switches.omitResult();
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'RETRYABLE_ERROR']);
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
    },
  },
  ...(['HTML', 'EMPTY_OBJECT'] as const).map((body) => ({
    moment: 'Any request',
    fault: `200 with ${body === 'HTML' ? 'HTML' : '{}'}`,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      const paths = ['/auth/me', `/projects/${crew.project.id}$`, '/batch$', '/upload$', '/remove$', ''];
      for (const path of paths) {
        const photo = await crew.photograph(tab);
        await crew.comment(tab, path || 'everything');
        await crew.removePhoto(tab, photo);
        const { length } = await listQueue(tab);
        crew.server.switches.disturb({ path, times: 3, what: { type: 'PRETEND', body } });
        await runSync(tab);
        await tab.evaluate(() => window.device.layer.prepareOfflinePackages(true));
        const states = await listStates(tab);
        expect(states.slice(-3)).not.toContain('REJECTED');
        expect(states.slice(-3)).not.toContain('CONFLICT');
        expect(states.slice(-3).every((state) => state === 'SYNCED')).toBe(false);
        expect(await tab.evaluate(() => window.device.layer.isVaultOpen())).toBe(true);
        crew.server.switches.calm();
        await crew.letPass(MINUTE);
        await runSync(tab, true);
        expect(await listStates(tab)).toEqual(Array.from({ length }, () => 'SYNCED'));
      }
    },
  })),
  {
    moment: 'Chain of two',
    fault: 'first refused with 409',
    play: async (crew) => {
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      await countOnline(crew, kvz, 9);
      await crew.enter(tab, kvz, 'CASSETTES', 7);
      await crew.enter(tab, kvz, 'CASSETTES', 8);
      await runSync(tab);
      await runSync(tab, true);
      expect(await listStates(tab)).toEqual(['CONFLICT', 'PENDING']);
      await tab.evaluate((projectId) => window.device.layer.refreshPackage(projectId), crew.project.id);
      await crew.enter(tab, kvz, 'CASSETTES', 10);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['CONFLICT', 'PENDING', 'SYNCED']);
      expect(crew.project.kvz.get(kvz)?.installedCassettes).toBe(10);
    },
  },
  {
    moment: 'Tick, then marker',
    fault: '500 for the tick only',
    play: async (crew) => {
      const tab = await crew.startWork();
      const muffe = findDemoRecord(crew.project.muffen, 'designation', 'M1').id;
      const cable = 'VK 2 Lindenallee';
      await crew.enter(tab, muffe, cable, true);
      await crew.enter(tab, muffe, `${cable} A`, 3);
      crew.server.switches.refuseOperations({ operationType: 'MUFFE_DIRECTION', status: 500 });
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['RETRYABLE_ERROR', 'PENDING']);
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Photos in front, then ticks',
    fault: 'uploads get no answer, small requests do',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      await crew.photograph(tab);
      await crew.enter(tab, cabinet(crew.project), 'END_CAPS', true);
      crew.server.switches.disturb({ path: '/upload$', times: 9, what: { type: 'NEVER_ANSWER' } });
      const upload = tab.waitForRequest(/upload$/);
      const run = runSync(tab);
      await upload;
      await crew.letPass(2 * MINUTE);
      await run;
      expect(await listStates(tab)).toEqual(['RETRYABLE_ERROR', 'PENDING', 'SYNCED']);
      crew.server.switches.calm();
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'In mid-run',
    fault: '429 with 40 s',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      await crew.comment(tab, 'behind the photo');
      crew.server.switches.disturb({
        path: '/batch$',
        what: { type: 'REFUSE', status: 429, code: 'RATE_LIMITED', retryAfter: 40 },
      });
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'RETRYABLE_ERROR']);
      const requests = countRequests(tab);
      await tab.evaluate(() => {
        window.device.layer.startSyncScheduler();
      });
      for (let second = 0; second < 38; second += 2) await crew.letPass(2 * SECOND);
      await tab.evaluate(async () => {
        await window.device.layer.runSync(true);
        await window.device.layer.prepareOfflinePackages(true);
      });
      expect(requests).toEqual([]);
      await crew.letPass(18 * SECOND);
      await expect.poll(() => listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Project check',
    fault: '404 without a code; then with one, access back later',
    play: async (crew) => {
      const { switches } = crew.server;
      const tab = await crew.startWork();
      await crew.comment(tab, 'patient');
      const path = `/projects/${crew.project.id}$`;
      switches.disturb({ path, what: { type: 'REFUSE', status: 404 } });
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['PENDING']);
      switches.withdrawAccess(crew.project.id, 'crew1');
      await runSync(tab, true);
      expect(await listQueue(tab)).toMatchObject([{ lastError: 'OFFLINE_ACCESS_REVOKED' }]);
      switches.giveAccess(crew.project.id, 'crew1');
      await tab.evaluate(() => window.device.layer.prepareOfflinePackages(true));
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Project check',
    fault: 'one project answers 500',
    play: async (crew) => {
      const tab = await crew.startWork();
      await tab.evaluate(() => window.device.takeAlong('Feldstraße'));
      const other = findDemoRecord(crew.server.store.records.projects, 'name', 'Feldstraße');
      await crew.comment(tab, 'held back');
      await crew.comment(tab, 'on its way', cabinet(other));
      crew.server.switches.disturb({
        path: `/projects/${crew.project.id}`,
        times: 9,
        what: { type: 'REFUSE', status: 500, code: 'SERVER_ERROR' },
      });
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['PENDING', 'SYNCED']);
      crew.server.switches.calm();
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Batch under way',
    fault: 'project trashed, later restored',
    play: async (crew) => {
      const { switches } = crew.server;
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      await crew.enter(tab, kvz, 'END_CAPS', true);
      const discarded = await crew.comment(tab, 'a mistake');
      await crew.comment(tab, 'tried before');
      const nextRetryAt = Date.now() + MINUTE;
      const failed = { syncStatus: 'RETRYABLE_ERROR', lastError: 'OLD', retryCount: 3, nextRetryAt } as const;
      await tab.evaluate(async (patch) => {
        const [, , tried] = await window.device.layer.listOperations();
        await window.device.layer.patchOperation(tried?.wire.operationId ?? '', patch);
      }, failed);
      const batch = await catchRequest(crew, '/offline/batch');
      startSync(tab);
      const route = await batch.caught;
      await cancel(tab, discarded);
      switches.trashProject(crew.project.id);
      await route.continue();
      await expect
        .poll(async () => (await listQueue(tab)).map(({ lastError }) => lastError))
        .toEqual(['PROJECT_DELETED', 'OFFLINE_CANCELLED', 'PROJECT_DELETED']);
      await expect(crew.enter(tab, kvz, 'END_CAPS', false)).rejects.toThrow('PROJECT_DELETED');

      switches.restoreProject(crew.project.id);
      await tab.evaluate((id) => window.device.layer.restoreDeletedProject(id), crew.project.id);
      expect(await listQueue(tab)).toMatchObject([
        { syncStatus: 'PENDING', lastError: null },
        { syncStatus: 'REJECTED', lastError: 'OFFLINE_CANCELLED' },
        failed,
      ]);
      await runSync(tab, true);
      expect(await listStates(tab)).toEqual(['SYNCED', 'REJECTED', 'SYNCED']);
    },
  },
  {
    moment: 'Photo under way',
    fault: 'sign-out in another window, another user signs in',
    play: async (crew) => {
      const tab = await crew.startWork();
      const other = await crew.continueWork();
      await crew.photograph(tab);
      const upload = await catchRequest(crew, '/upload');
      const run = runSync(tab);
      const route = await upload.caught;
      await other.evaluate(() => window.device.signOut());
      for (const each of [tab, other]) {
        await expect.poll(() => each.evaluate(() => window.device.layer.getVaultUserId())).toBe('');
      }
      await crew.signIn(other, 'crew2');
      await route.continue();
      await run;
      await crew.letPass(LEASE);
      await runSync(other, true);
      expect(await listQueue(other)).toEqual([]);
      expect(await tab.evaluate(() => window.device.layer.isVaultOpen())).toBe(false);
      expect(crew.project.appliedOperations.size).toBe(0);

      await crew.signIn(tab, 'crew1');
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Photo under way',
    fault: 'access withdrawn, given back later',
    play: async (crew) => {
      const { switches } = crew.server;
      const tab = await crew.startWork();
      await crew.photograph(tab);
      const upload = await catchRequest(crew, '/upload');
      const run = runSync(tab);
      const route = await upload.caught;
      switches.withdrawAccess(crew.project.id, 'crew1');
      await route.continue();
      await run;
      expect(await listQueue(tab)).toMatchObject([{ lastError: 'OFFLINE_ACCESS_REVOKED' }]);
      switches.giveAccess(crew.project.id, 'crew1');
      await tab.evaluate(() => window.device.layer.prepareOfflinePackages(true));
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Run under way',
    fault: 'window frozen for 60 s while another takes the lease',
    play: async (crew) => {
      const tab = await crew.startWork();
      const other = await crew.continueWork();
      await crew.photograph(tab);
      await crew.comment(tab, 'behind the photo');
      const upload = await catchRequest(crew, '/upload');
      const run = runSync(tab);
      const route = await upload.caught;
      const frozen = await freeze(crew, tab);
      await route.continue();
      await crew.letPass(MINUTE, [other]);
      await holdLease(other);
      const requests = countRequests(tab);
      await frozen.wake(MINUTE);
      await run;
      expect(requests).toEqual([]);
      expect(await listStates(tab)).toEqual(['SYNCED', 'PENDING']);
    },
  },
  {
    moment: 'Batch marked SYNCING',
    fault: 'window frozen for 60 s while another takes the lease',
    play: async (crew) => {
      const tab = await crew.startWork();
      const other = await crew.continueWork();
      await crew.comment(tab, 'marked');
      const marking = { moment: 'after the commit', call: 'put', key: 'operation|' } as const;
      const { reached } = await freezeAtWrite(crew, tab, marking);
      const run = runSync(tab);
      const frozen = await reached;
      await crew.letPass(MINUTE, [other]);
      await holdLease(other);
      const requests = countRequests(tab);
      await frozen.wake(MINUTE);
      await run;
      expect(requests).toEqual([]);
      expect(await listStates(tab)).toEqual(['SYNCING']);
    },
  },
  {
    moment: 'Lease and retry times stored',
    fault: 'clock set back a day',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.comment(tab, 'from tomorrow');
      crew.server.switches.disturb({ path: '/batch$', what: { type: 'REFUSE', status: 503 } });
      await runSync(tab);
      const closed = await crew.continueWork();
      await holdLease(closed);
      await closed.close();
      await tab.evaluate(() => {
        window.device.clock.setTimeOfDay(-86_400_000);
        window.device.layer.startSyncScheduler();
      });
      await crew.letPass(MINUTE);
      await expect.poll(() => listStates(tab)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Photo applied',
    fault: '`deliveryStatus` "PENDING", later confirmed',
    play: async (crew) => {
      const tab = await crew.startWork();
      const { wire } = await crew.photograph(tab);
      crew.server.switches.holdPhotos('PENDING');
      await runSync(tab);
      expect(await listQueue(tab)).toMatchObject([{ lastError: 'PHOTO_DRIVE_PENDING' }]);
      const image = await tab.evaluate((id) => window.device.layer.readPhotoData(id), wire.operationId);
      expect(image).not.toBe('');
      crew.server.switches.holdPhotos(null);
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
    },
  },
  ...(['before the commit', 'after the commit'] as const).map((moment) => ({
    moment: 'Photo confirmed',
    fault: `tab killed ${moment}`,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      const { reached } = await freezeAtWrite(crew, tab, { moment, call: 'delete', key: 'photo|' });
      startSync(tab);
      await reached;
      await tab.close();
      const next = await crew.continueWork();
      const isStored = moment === 'after the commit';
      expect(await listStates(next)).toEqual([isStored ? 'SYNCED' : 'SYNCING']);
      expect((await next.evaluate(() => window.device.layer.countPhotoBytes())) > 0).toBe(!isStored);
      await crew.letPass(LEASE);
      await runSync(next);
      expect(await listStates(next)).toEqual(['SYNCED']);
    },
  })),
  {
    moment: 'Image record missing',
    fault: 'run',
    play: async (crew) => {
      const tab = await crew.startWork();
      const lost = await crew.photograph(tab);
      await crew.photograph(tab);
      await crew.comment(tab, 'behind the photos');
      await tab.evaluate((id) => window.device.layer.deletePhotoData(id), lost.wire.operationId);
      await runSync(tab);
      expect(await listQueue(tab)).toMatchObject([
        { syncStatus: 'REJECTED', lastError: 'PHOTO_LOCAL_MISSING' },
        { syncStatus: 'SYNCED' },
        { syncStatus: 'SYNCED' },
      ]);
      await cancel(tab, lost);
    },
  },
  {
    moment: 'Old package answer',
    fault: 'arrives after a delivered write',
    play: async (crew) => {
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      const download = await catchRequest(crew, '/offline/package');
      const refresh = tab.evaluate((id) => window.device.layer.refreshPackage(id), crew.project.id);
      const route = await download.caught;
      const old = await route.fetch();
      await crew.enter(tab, kvz, 'CASSETTES', 7);
      await runSync(tab);
      await route.fulfill({ response: old });
      await refresh;
      const shown = await tab.evaluate(async (id) => {
        const entries = await window.device.listEntries(id);
        return entries.find(({ label }) => label === 'CASSETTES')?.shown;
      }, kvz);
      expect(shown).toBe(7);
      await crew.enter(tab, kvz, 'CASSETTES', 8);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Operation discarded',
    fault: 'while its batch is marked or fails',
    play: async (crew) => {
      const tab = await crew.startWork();
      const [atMarking, atFailure, applied] = [
        await crew.comment(tab, 'discarded while it is marked'),
        await crew.comment(tab, 'discarded before the batch fails'),
        await crew.comment(tab, 'discarded after the server had it'),
      ];
      // Another window discards in the middle of this one's marking.
      const other = await crew.continueWork();
      const marking = { moment: 'before the commit', call: 'put', key: 'sync:' } as const;
      const { reached } = await freezeAtWrite(crew, tab, marking);
      const batch = await catchRequest(crew, '/offline/batch');
      crew.server.switches.disturb({ path: '/batch$', what: { type: 'REFUSE', status: 503 } });
      const run = runSync(tab);
      const frozen = await reached;
      const discarding = cancel(other, atMarking);
      await frozen.wake();
      await discarding;
      const route = await batch.caught;
      await cancel(other, atFailure);
      await route.continue();
      await run;
      expect((await listStates(tab)).slice(0, 2)).toEqual(['REJECTED', 'REJECTED']);

      const last = await catchRequest(crew, '/offline/batch');
      await crew.letPass(MINUTE);
      const nextRun = runSync(tab);
      const lastRoute = await last.caught;
      const answer = await lastRoute.fetch();
      await cancel(other, applied);
      await lastRoute.fulfill({ response: answer });
      await nextRun;
      expect(await listStates(tab)).toEqual(['REJECTED', 'REJECTED', 'SYNCED']);
      expect(crew.project.appliedOperations.size).toBe(1);
    },
  },
  ...(['within the hour', 'at the next start'] as const).map((moment) => ({
    moment: 'Ten minutes pass',
    fault: `every delivery gets 503, nobody presses anything; all is delivered ${moment}`,
    play: async (crew: Crew) => {
      let tab = await crew.startWork();
      await crew.photograph(tab);
      await crew.enter(tab, cabinet(crew.project), 'END_CAPS', true);
      crew.server.switches.disturb({
        path: '/(batch|upload)$',
        times: 1000,
        what: { type: 'REFUSE', status: 503, code: 'SERVER_ERROR' },
      });
      await tab.evaluate(() => {
        window.device.layer.startSyncScheduler();
      });
      await liveThrough(crew, tab, 10 * MINUTE);
      expect(await listStates(tab)).toEqual(['RETRYABLE_ERROR', 'RETRYABLE_ERROR']);
      crew.server.switches.calm();
      if (moment === 'within the hour') {
        await liveThrough(crew, tab, 60 * MINUTE, MINUTE);
      } else {
        await tab.close();
        tab = await crew.continueWork();
        await tab.evaluate(() => {
          window.device.layer.startSyncScheduler();
        });
        await liveThrough(crew, tab, MINUTE);
      }
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  })),
  {
    moment: 'Ten minutes pass',
    fault: 'every delivery gets 503, then the tab is killed in a last try',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      crew.server.switches.disturb({ path: '/upload$', times: 5, what: { type: 'REFUSE', status: 503 } });
      for (let tries = 0; tries < 5; tries += 1) await runSync(tab, true);
      const upload = await catchRequest(crew, '/upload');
      runSync(tab, true).catch(() => {});
      await upload.caught;
      await tab.close();
      const next = await crew.continueWork();
      expect(await listQueue(next)).toMatchObject([{ syncStatus: 'SYNCING', retryCount: 5 }]);
      await next.evaluate(() => {
        window.device.layer.startSyncScheduler();
      });
      await liveThrough(crew, next, MINUTE);
      expect(await listStates(next)).toEqual(['SYNCED']);
    },
  },
];

for (const { moment, fault, play } of faults) {
  test(`${moment} | ${fault}`, ({ crew }) => play(crew));
}

/** Somebody else counts a cabinet's cassettes on the online screen. */
async function countOnline({ server, project }: Crew, kvzId: string, installedCassettes: number) {
  const colleague = await TestClient.signedIn(server.address, 'office');
  const { plannedCassettes, cassetteVersion: version } = project.kvz.get(kvzId) ?? {};
  const counts = { plannedCassettes, installedCassettes, version };
  const path = `/projects/${project.id}/kvz/${kvzId}/cassettes`;
  expect(await colleague.send('PATCH', path, counts)).toMatchObject({ status: 200 });
}

/** Sets how many bytes the browser grants; as many as there are when undefined. */
async function controlDisk({ context, server }: Crew) {
  const session = await context.newCDPSession(await context.newPage());
  return async (quotaSize: number | undefined) => {
    await session.send('Storage.overrideQuotaForOrigin', {
      origin: server.address,
      ...(quotaSize !== undefined && { quotaSize }),
    });
  };
}

/** A picture that nothing can compress. */
async function photographNoise(crew: Crew, tab: Page): Promise<void> {
  const queued = await tab.evaluate(async (objectId) => {
    const surface = new OffscreenCanvas(1600, 1200);
    const image = new ImageData(1600, 1200);
    for (let start = 0; start < image.data.length; start += 65_536) {
      crypto.getRandomValues(image.data.subarray(start, start + 65_536));
    }
    surface.getContext('2d')?.putImageData(image, 0, 0);
    return await window.device.photograph(objectId, await surface.convertToBlob({ type: 'image/jpeg' }));
  }, cabinet(crew.project));
  crew.entered.set(queued.wire.operationId, queued);
}

/** Stores further projects until there is no room for another; gives the failure. */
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

/** Holds the next request to this path until the test decides what becomes of it. */
async function catchRequest({ context }: Crew, path: string) {
  const { promise, resolve } = defer<Route>();
  await context.route(({ pathname }) => pathname.endsWith(path), resolve, { times: 1 });
  return { caught: promise };
}

function defer<Value>() {
  let resolve: (value: Value) => void = () => {};
  const promise = new Promise<Value>((settle) => {
    resolve = settle;
  });
  return { promise, resolve };
}

/** Fills up with what the tab asks of the server from now on. */
function countRequests(tab: Page): string[] {
  const urls: string[] = [];
  tab.on('request', (request: Request) => {
    if (!request.url().endsWith('/stand-still')) urls.push(request.url());
  });
  return urls;
}

/** The window delivers for ever, and for nobody else. */
async function holdLease(tab: Page): Promise<void> {
  await tab.evaluate(
    () =>
      new Promise<void>((resolve, reject) => {
        const task = () => {
          resolve();
          return new Promise(() => {});
        };
        window.device.layer.withSyncLease(task).catch(reject);
      }),
  );
}

async function cancel(tab: Page, operation: { readonly wire: { readonly operationId: string } } | undefined) {
  await tab.evaluate((id) => window.device.layer.cancelOperation(id), operation?.wire.operationId ?? '');
}
