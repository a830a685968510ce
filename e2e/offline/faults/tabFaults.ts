import type { Page } from '@playwright/test';
import { type Crew, cabinet, liveThrough } from '../createCrew.ts';
import { expect } from '../crewTest.ts';
import { type FrozenTab, freeze, freezeAtWrite } from '../freezeTab.ts';
import { catchRequest, listRequests } from '../requests.ts';
import { beginSync, holdLease, listQueue, listStates, runSync, startScheduler } from '../tabSteps.ts';
import { type Fault, MINUTE } from './Fault.ts';

/** A tab is closed or frozen, its clock is changed, or another user signs in during delivery. */
export const tabFaults: readonly Fault[] = [
  {
    moment: 'Batch marked SYNCING',
    fault: 'tab killed before sending',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.enter(tab, cabinet(crew.project), 'END_CAPS', true);
      const batch = await catchRequest(crew, '/offline/batch');
      beginSync(tab);
      await batch.caught;
      await tab.close();
      const next = await crew.continueWork();
      expect(await listStates(next)).toEqual(['SYNCING']);
      await runSync(next);
      expect(await listStates(next)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Photo in flight',
    fault: 'page reloaded',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      await crew.comment(tab, 'behind the photo');
      const upload = await catchRequest(crew, '/upload');
      beginSync(tab);
      await upload.caught;
      await tab.reload();
      await tab.evaluate(() => window.device.layer.openDeviceVault());
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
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
      const requests = listRequests(tab);
      await sleepWhileAnotherDelivers(crew, frozen, other);
      await run;
      expect(requests).toEqual([]);
      expect(await listStates(tab)).toEqual(['SYNCING']);
    },
  },
  {
    moment: 'Sync run in progress',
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
      const requests = listRequests(tab);
      await sleepWhileAnotherDelivers(crew, frozen, other);
      await run;
      expect(requests).toEqual([]);
      expect(await listStates(tab)).toEqual(['SYNCED', 'PENDING']);
    },
  },
  ...(['before the commit', 'after the commit'] as const).map((moment) => ({
    moment: 'Photo confirmed',
    fault: `tab killed ${moment}`,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      const { reached } = await freezeAtWrite(crew, tab, { moment, call: 'delete', key: 'photo|' });
      beginSync(tab);
      await reached;
      await tab.close();
      const next = await crew.continueWork();
      const isStored = moment === 'after the commit';
      expect(await listStates(next)).toEqual([isStored ? 'SYNCED' : 'SYNCING']);
      expect((await next.evaluate(() => window.device.layer.countPhotoBytes())) > 0).toBe(!isStored);
      await runSync(next);
      expect(await listStates(next)).toEqual(['SYNCED']);
    },
  })),
  {
    moment: 'Outage of ten minutes',
    fault: 'every delivery gets 503, then the tab is killed during a last attempt',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.photograph(tab);
      crew.server.testControls.injectFault({
        path: '/upload$',
        times: 5,
        what: { type: 'REFUSE', status: 503 },
      });
      for (let tries = 0; tries < 5; tries += 1) await runSync(tab, true);
      const upload = await catchRequest(crew, '/upload');
      beginSync(tab, true);
      await upload.caught;
      await tab.close();
      const next = await crew.continueWork();
      expect(await listQueue(next)).toMatchObject([{ syncStatus: 'SYNCING', retryCount: 5 }]);
      await startScheduler(next);
      await liveThrough(crew, next, MINUTE);
      expect(await listStates(next)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Lease and retry times stored',
    fault: 'clock set back a day',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.comment(tab, 'from tomorrow');
      crew.server.testControls.injectFault({ path: '/batch$', what: { type: 'REFUSE', status: 503 } });
      await runSync(tab);
      const closed = await crew.continueWork();
      await holdLease(closed);
      await closed.close();
      await tab.evaluate(() => window.device.clock.setTimeOfDay(-86_400_000));
      await startScheduler(tab);
      await crew.letPass(MINUTE);
      await expect.poll(() => listStates(tab)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Photo in flight',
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
    moment: 'Sync run starts',
    fault: 'another user signs in before the session check is answered',
    play: async (crew) => {
      const tab = await crew.startWork();
      await crew.comment(tab, 'of the first user');
      const question = await catchRequest(crew, '/auth/me');
      const run = runSync(tab);
      const route = await question.caught;
      const userId = await crew.signIn(tab, 'crew2');
      await route.fulfill({ status: 401, json: { code: 'UNAUTHORIZED' } });
      await run;
      expect(await tab.evaluate(() => window.device.layer.getVaultUserId())).toBe(userId);
    },
  },
];

async function sleepWhileAnotherDelivers(crew: Crew, sleeper: FrozenTab, other: Page): Promise<void> {
  await crew.letPass(MINUTE, [other]);
  await holdLease(other);
  await sleeper.wake(MINUTE);
}
