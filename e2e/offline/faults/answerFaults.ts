import { findDemoRecord } from '../../../server/findDemoRecord.ts';
import { TestClient } from '../../../server/TestClient.ts';
import { type Crew, cabinet, closureCable, liveThrough } from '../createCrew.ts';
import { expect } from '../crewTest.ts';
import { freezeBeforeWrite } from '../freezeTab.ts';
import { catchRequest, listRequests } from '../requests.ts';
import {
  beginSync,
  discard,
  listQueue,
  listStates,
  prepare,
  refreshPackage,
  runSync,
  startScheduler,
} from '../tabSteps.ts';
import { type Fault, MINUTE, SECOND } from './Fault.ts';

/** The server answers late or wrongly, refuses, or doesn't answer at all. */
export const answerFaults: readonly Fault[] = [
  ...(['answer lost', 'tab killed before the answer is stored'] as const).map((fault) => ({
    moment: 'Batch applied',
    fault,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      await crew.enter(tab, kvz, 'END_CAPS', true);
      await crew.comment(tab, 'only once');
      const next = fault === 'answer lost' ? tab : await crew.continueWork();
      if (fault === 'answer lost') {
        crew.server.testControls.injectFault({ path: '/offline/batch$', what: { type: 'LOSE_ANSWER' } });
        await runSync(tab);
        expect(await listStates(tab)).toEqual(['RETRYABLE_ERROR', 'RETRYABLE_ERROR']);
      } else {
        const batch = await catchRequest(crew, '/offline/batch');
        beginSync(tab);
        await (await batch.caught).fetch();
        await tab.close();
      }
      expect(crew.project.appliedOperations.size).toBe(2);

      // A screen may refresh the package before the device gets an answer.
      await refreshPackage(next, crew.project.id);
      await crew.enter(next, kvz, 'END_CAPS', false);
      await crew.letPass(MINUTE);
      await runSync(next);
      expect(await listStates(next)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
      const comments = [...crew.project.comments.values()].filter(({ text }) => text === 'only once');
      expect(comments).toHaveLength(1);

      await refreshPackage(next, crew.project.id);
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
      crew.server.testControls.omitResult();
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
        crew.server.testControls.injectFault({ path, times: 3, what: { type: 'PRETEND', body } });
        await runSync(tab);
        await prepare(tab);
        const states = await listStates(tab);
        expect(states.slice(-3)).not.toContain('REJECTED');
        expect(states.slice(-3)).not.toContain('CONFLICT');
        expect(states.slice(-3).every((state) => state === 'SYNCED')).toBe(false);
        expect(await tab.evaluate(() => window.device.layer.isVaultOpen())).toBe(true);
        crew.server.testControls.calm();
        await crew.letPass(MINUTE);
        await runSync(tab, true);
        expect(await listStates(tab)).toEqual(Array.from({ length }, () => 'SYNCED'));
      }
    },
  })),
  {
    moment: 'Two operations that build on each other',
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
      await refreshPackage(tab, crew.project.id);
      await crew.enter(tab, kvz, 'CASSETTES', 10);
      await runSync(tab);
      // The new entry supersedes the refused ones, so the crew has nothing to decide.
      expect(await listStates(tab)).toEqual(['REJECTED', 'REJECTED', 'SYNCED']);
      expect(crew.project.kvz.get(kvz)?.installedCassettes).toBe(10);
    },
  },
  {
    moment: 'Marker, then direction checked',
    fault: 'the office has entered another marker',
    play: async (crew) => {
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      await changeEndOnline(crew, cable, 'A', { marker: 2 });
      await crew.enter(tab, muffe, `${cable} A`, 4);
      await crew.enter(tab, muffe, cable, true);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['CONFLICT', 'PENDING']);
      await discard(tab, (await listQueue(tab))[0]);
      expect(await listStates(tab)).toEqual(['REJECTED', 'REJECTED']);
    },
  },
  ...(
    [
      ['connection breaks', 'CONFLICT'],
      ['access withdrawn for a while', 'CONFLICT'],
      ['answer lost', 'SYNCED'],
    ] as const
  ).map(([fault, state]) => ({
    moment: 'Drum chosen',
    fault: `${fault}, and the office chooses another drum`,
    play: async (crew: Crew) => {
      const { testControls } = crew.server;
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      const label = `${cable} A drum`;
      const [, own, other] = await tab.evaluate(
        async (input) => {
          const entries = await window.device.listEntries(input.muffe);
          return entries.find((entry) => entry.label === input.label)?.values ?? [];
        },
        { muffe, label },
      );
      await crew.enter(tab, muffe, label, own ?? null);
      if (fault === 'connection breaks')
        testControls.injectFault({ path: '/batch$', what: { type: 'HANG_UP' } });
      else if (fault === 'answer lost')
        testControls.injectFault({ path: '/batch$', what: { type: 'LOSE_ANSWER' } });
      else testControls.withdrawAccess(crew.project.id, 'crew1');
      await runSync(tab);
      const laid = await changeEndOnline(crew, cable, 'B', { cableDrumId: other });
      testControls.giveAccess(crew.project.id, 'crew1');
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual([state]);
      expect(laid.cableDrumId).toBe(other);
    },
  })),
  ...(
    [
      ['the user enters a marker in the meantime', 'SYNCED'],
      ['the user and the office enter markers in the meantime', 'CONFLICT'],
    ] as const
  ).map(([fault, state]) => ({
    moment: 'Drum chosen',
    fault: `the server already has the same drum, and ${fault}`,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      const [drum] = [...crew.server.store.records.companies.values()].flatMap(({ drums }) => [
        ...drums.keys(),
      ]);
      await crew.enter(tab, muffe, `${cable} A drum`, drum ?? null);
      const laid = await changeEndOnline(crew, cable, 'B', { cableDrumId: drum });
      const choice = await catchRequest(crew, '/offline/batch');
      const run = runSync(tab);
      const choiceRoute = await choice.caught;
      await crew.enter(tab, muffe, `${cable} A`, 4);
      const reading = await catchRequest(crew, '/offline/batch');
      await choiceRoute.continue();
      const readingRoute = await reading.caught;
      if (state === 'CONFLICT') await changeEndOnline(crew, cable, 'A', { marker: 2 });
      await readingRoute.continue();
      await run;
      expect(await listStates(tab)).toEqual(['SYNCED', state]);
      expect(laid.ends[0].marker).toBe(state === 'CONFLICT' ? 2 : 4);
    },
  })),
  {
    moment: 'Drum chosen',
    fault: '500, then the user chooses another drum at the other end, then the first one again',
    play: async (crew) => {
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      const drums = [...crew.server.store.records.companies.values()].flatMap(({ drums: all }) => [
        ...all.keys(),
      ]);
      const laid = findDemoRecord(crew.project.cables, 'cableDesignation', cable);
      const [first = null, second = null] = drums.filter((id) => id !== laid.cableDrumId);
      crew.server.testControls.refuseOperations({ operationType: 'CABLE_MARKER', status: 500 });
      await crew.enter(tab, muffe, `${cable} A drum`, first);
      await runSync(tab);
      for (const drum of [second, first]) {
        await crew.enter(tab, cabinet(crew.project), `${cable} B drum`, drum);
        await runSync(tab);
      }
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
      expect(laid.cableDrumId).toBe(first);
    },
  },
  {
    moment: 'Direction checked, then marker',
    fault: '500 for the direction only',
    play: async (crew) => {
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      await crew.enter(tab, muffe, cable, true);
      await crew.enter(tab, muffe, `${cable} A`, 3);
      crew.server.testControls.refuseOperations({ operationType: 'MUFFE_DIRECTION', status: 500 });
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['RETRYABLE_ERROR', 'PENDING']);
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Direction checked, then marker',
    fault: 'direction changed on refreshed data while the marker is in flight',
    play: async (crew) => {
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      await crew.enter(tab, muffe, cable, true);
      await crew.enter(tab, muffe, `${cable} A`, 3);
      const tick = await catchRequest(crew, '/offline/batch');
      const run = runSync(tab);
      const tickRoute = await tick.caught;
      const marker = await catchRequest(crew, '/offline/batch');
      await tickRoute.continue();
      const markerRoute = await marker.caught;
      await refreshPackage(tab, crew.project.id);
      await crew.enter(tab, muffe, cable, false);
      await markerRoute.continue();
      await run;
      // The device can't tell whether the refreshed data already contained the marker.
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'CONFLICT']);
      await refreshPackage(tab, crew.project.id);
      await crew.enter(tab, muffe, cable, false);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'REJECTED', 'SYNCED']);
    },
  },
  {
    moment: 'Marker applied',
    fault: 'answer lost, direction checked on refreshed data, then 503',
    play: async (crew) => {
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      await crew.enter(tab, muffe, `${cable} A`, 3);
      crew.server.testControls.injectFault({ path: '/batch$', what: { type: 'LOSE_ANSWER' } });
      await runSync(tab);
      await refreshPackage(tab, crew.project.id);
      await crew.enter(tab, muffe, cable, true);
      crew.server.testControls.injectFault({ path: '/batch$', what: { type: 'REFUSE', status: 503 } });
      await crew.letPass(MINUTE);
      await runSync(tab);
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Marker applied',
    fault: 'answered with 500, then a rate limit, and direction checked on refreshed data',
    play: async (crew) => {
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      await crew.comment(tab, 'in front of it');
      await crew.enter(tab, muffe, `${cable} A`, 3);
      const batch = await catchRequest(crew, '/offline/batch');
      const run = runSync(tab);
      const route = await batch.caught;
      await route.fetch();
      crew.server.testControls.injectFault({ path: '/batch$', what: { type: 'REFUSE', status: 429 } });
      await route.fulfill({ status: 500, json: { code: 'SERVER_ERROR' } });
      await run;
      await crew.letPass(MINUTE);
      await refreshPackage(tab, crew.project.id);
      await crew.enter(tab, muffe, cable, true);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Photos queued before a checklist item',
    fault: 'uploads get no answer, small requests do',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      await crew.photograph(tab);
      await crew.enter(tab, cabinet(crew.project), 'END_CAPS', true);
      crew.server.testControls.injectFault({ path: '/upload$', times: 9, what: { type: 'NEVER_ANSWER' } });
      const upload = tab.waitForRequest(/upload$/);
      const run = runSync(tab);
      await upload;
      await crew.letPass(2 * MINUTE);
      await run;
      expect(await listStates(tab)).toEqual(['RETRYABLE_ERROR', 'PENDING', 'SYNCED']);
      crew.server.testControls.calm();
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Sync run in progress',
    fault: 'rate limit of 40 s',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      await crew.comment(tab, 'behind the photo');
      crew.server.testControls.injectFault({
        path: '/batch$',
        what: { type: 'REFUSE', status: 429, code: 'RATE_LIMITED', retryAfter: 40 },
      });
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'RETRYABLE_ERROR']);
      const requests = listRequests(tab);
      await startScheduler(tab);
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
    moment: 'Photo applied',
    fault: '`deliveryStatus` "PENDING", later confirmed',
    play: async (crew) => {
      const tab = await crew.startWork();
      const { wire } = await crew.photograph(tab);
      crew.server.testControls.holdPhotos('PENDING');
      await runSync(tab);
      expect(await listQueue(tab)).toMatchObject([{ lastError: 'PHOTO_DRIVE_PENDING' }]);
      const image = await tab.evaluate((id) => window.device.layer.readPhotoData(id), wire.operationId);
      expect(image).not.toBe('');
      crew.server.testControls.holdPhotos(null);
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Sync run',
    fault: 'image record missing',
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
      await discard(tab, lost);
    },
  },
  {
    moment: 'Package download',
    fault: 'answered with data from before a write that was delivered in the meantime',
    play: async (crew) => {
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      const download = await catchRequest(crew, '/offline/package');
      const refresh = refreshPackage(tab, crew.project.id);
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
    fault: 'while its batch is marked SYNCING, or fails',
    play: async (crew) => {
      const tab = await crew.startWork();
      const [atMarking, atFailure, applied] = [
        await crew.comment(tab, 'discarded while it is marked'),
        await crew.comment(tab, 'discarded before the batch fails'),
        await crew.comment(tab, 'discarded after the server had it'),
      ];
      const other = await crew.continueWork();
      const check = await catchRequest(crew, crew.project.id);
      const batch = await catchRequest(crew, '/offline/batch');
      crew.server.testControls.injectFault({ path: '/batch$', what: { type: 'REFUSE', status: 503 } });
      const run = runSync(tab);
      const checkRoute = await check.caught;
      const marking = await freezeBeforeWrite(crew, tab);
      await checkRoute.continue();
      const frozen = await marking.reached;
      await discard(other, atMarking);
      await frozen.wake();
      const route = await batch.caught;
      expect(route.request().postData()).not.toContain(atMarking?.wire.operationId);
      await discard(other, atFailure);
      await route.continue();
      await run;
      expect((await listStates(tab)).slice(0, 2)).toEqual(['REJECTED', 'REJECTED']);

      const last = await catchRequest(crew, '/offline/batch');
      await crew.letPass(MINUTE);
      const nextRun = runSync(tab);
      const lastRoute = await last.caught;
      const answer = await lastRoute.fetch();
      await discard(other, applied);
      await lastRoute.fulfill({ response: answer });
      await nextRun;
      expect(await listStates(tab)).toEqual(['REJECTED', 'REJECTED', 'SYNCED']);
      expect(crew.project.appliedOperations.size).toBe(1);
    },
  },
  {
    moment: 'Operation discarded',
    fault: 'while another window queues an operation that depends on it',
    play: async (crew) => {
      const tab = await crew.startWork();
      const other = await crew.continueWork();
      const kvz = cabinet(crew.project);
      const mistake = await crew.enter(tab, kvz, 'CASSETTES', 7);
      await expect.poll(() => listStates(other)).toEqual(['PENDING']);
      const writing = await freezeBeforeWrite(crew, tab);
      const discarding = discard(tab, mistake);
      const frozen = await writing.reached;
      await crew.enter(other, kvz, 'CASSETTES', 8);
      await frozen.wake();
      await discarding;
      expect(await listStates(tab)).toEqual(['REJECTED', 'REJECTED']);
    },
  },
  {
    moment: 'Operation discarded',
    fault: 'after the server has applied it, and the item is entered again',
    play: async (crew) => {
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      const mistake = await crew.enter(tab, kvz, 'CASSETTES', 7);
      const batch = await catchRequest(crew, '/offline/batch');
      const run = runSync(tab);
      const route = await batch.caught;
      const answer = await route.fetch();
      await discard(tab, mistake);
      await crew.enter(tab, kvz, 'CASSETTES', 8);
      await route.fulfill({ response: answer });
      await run;
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'CONFLICT']);
      await refreshPackage(tab, crew.project.id);
      await crew.enter(tab, kvz, 'CASSETTES', 8);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'REJECTED', 'SYNCED']);
      expect(crew.project.kvz.get(kvz)?.installedCassettes).toBe(8);
    },
  },
  ...(['within the hour', 'after an hour asleep', 'at the next start'] as const).map((moment) => ({
    moment: 'Outage of ten minutes',
    fault: `every delivery gets 503; without a click, all is delivered ${moment}`,
    play: async (crew: Crew) => {
      let tab = await crew.startWork();
      await crew.photograph(tab);
      await crew.enter(tab, cabinet(crew.project), 'END_CAPS', true);
      crew.server.testControls.injectFault({
        path: '/(batch|upload)$',
        times: 1000,
        what: { type: 'REFUSE', status: 503, code: 'SERVER_ERROR' },
      });
      await startScheduler(tab);
      await liveThrough(crew, tab, 10 * MINUTE);
      expect(await listStates(tab)).toEqual(['RETRYABLE_ERROR', 'RETRYABLE_ERROR']);
      crew.server.testControls.calm();
      if (moment === 'within the hour') {
        await liveThrough(crew, tab, 60 * MINUTE, 5 * MINUTE);
      } else if (moment === 'after an hour asleep') {
        // While a device sleeps, only its time of day goes on.
        await tab.evaluate((hour) => window.device.clock.setTimeOfDay(hour), 60 * MINUTE);
        await liveThrough(crew, tab, MINUTE);
      } else {
        await tab.close();
        tab = await crew.continueWork();
        await startScheduler(tab);
        await liveThrough(crew, tab, MINUTE);
      }
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  })),
];

/** Changes a cabinet's cassette count on the server, as the office does. */
async function countOnline({ server, project }: Crew, kvzId: string, installedCassettes: number) {
  const colleague = await TestClient.signedIn(server.address, 'office');
  const { plannedCassettes, cassetteVersion: version } = project.kvz.get(kvzId) ?? {};
  const counts = { plannedCassettes, installedCassettes, version };
  const path = `/projects/${project.id}/kvz/${kvzId}/cassettes`;
  expect(await colleague.send('PATCH', path, counts)).toMatchObject({ status: 200 });
}

/** Changes an end of a cable on the server, as the office does. Returns the cable. */
async function changeEndOnline({ server, project }: Crew, label: string, side: 'A' | 'B', values: object) {
  const colleague = await TestClient.signedIn(server.address, 'office');
  const cable = findDemoRecord(project.cables, 'cableDesignation', label);
  const path = `/projects/${project.id}/cables/${cable.id}/ends/${side}`;
  const { version } = cable.ends[side === 'A' ? 0 : 1];
  expect(await colleague.send('PATCH', path, { ...values, version })).toMatchObject({ status: 200 });
  return cable;
}
