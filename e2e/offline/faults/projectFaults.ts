import { findDemoRecord } from '../../../server/findDemoRecord.ts';
import { cabinet, closureCable } from '../createCrew.ts';
import { expect } from '../crewTest.ts';
import { catchRequest } from '../requests.ts';
import { beginSync, discard, listQueue, listStates, runSync } from '../tabSteps.ts';
import { type Fault, MINUTE } from './Fault.ts';

/** A project can't be reached, is in the trash, or is no longer accessible to the crew. */
export const projectFaults: readonly Fault[] = [
  {
    moment: 'Project check',
    fault: '404 without an error code, then with one, later access again',
    play: async (crew) => {
      const { testControls } = crew.server;
      const tab = await crew.startWork();
      await crew.comment(tab, 'patient');
      const path = `/projects/${crew.project.id}$`;
      testControls.injectFault({ path, what: { type: 'REFUSE', status: 404 } });
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['PENDING']);
      testControls.withdrawAccess(crew.project.id, 'crew1');
      await runSync(tab, true);
      expect(await listQueue(tab)).toMatchObject([{ lastError: 'OFFLINE_ACCESS_REVOKED' }]);
      testControls.giveAccess(crew.project.id, 'crew1');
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
      crew.server.testControls.injectFault({
        path: `/projects/${crew.project.id}`,
        times: 9,
        what: { type: 'REFUSE', status: 500, code: 'SERVER_ERROR' },
      });
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['PENDING', 'SYNCED']);
      crew.server.testControls.calm();
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
  {
    moment: 'Batch in flight',
    fault: 'project trashed, later restored',
    play: async (crew) => {
      const { testControls } = crew.server;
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
      beginSync(tab);
      const route = await batch.caught;
      await discard(tab, discarded);
      testControls.trashProject(crew.project.id);
      await route.continue();
      await expect
        .poll(async () => (await listQueue(tab)).map(({ lastError }) => lastError))
        .toEqual(['PROJECT_DELETED', 'OFFLINE_CANCELLED', 'PROJECT_DELETED']);
      await expect(crew.enter(tab, kvz, 'END_CAPS', false)).rejects.toThrow('PROJECT_DELETED');

      testControls.restoreProject(crew.project.id);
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
    moment: 'Photo in flight',
    fault: 'access withdrawn, later restored',
    play: async (crew) => {
      const { testControls } = crew.server;
      const tab = await crew.startWork();
      await crew.photograph(tab);
      const upload = await catchRequest(crew, '/upload');
      const run = runSync(tab);
      const route = await upload.caught;
      testControls.withdrawAccess(crew.project.id, 'crew1');
      await route.continue();
      await run;
      expect(await listQueue(tab)).toMatchObject([{ lastError: 'OFFLINE_ACCESS_REVOKED' }]);
      testControls.giveAccess(crew.project.id, 'crew1');
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED']);
    },
  },
  {
    moment: 'Marker in flight, direction checked in the meantime',
    fault: 'project trashed, later restored',
    play: async (crew) => {
      const { testControls } = crew.server;
      const tab = await crew.startWork();
      const { muffe, cable } = closureCable(crew.project);
      await crew.enter(tab, muffe, `${cable} A`, 3);
      const batch = await catchRequest(crew, '/offline/batch');
      const run = runSync(tab);
      const route = await batch.caught;
      await crew.enter(tab, muffe, cable, true);
      testControls.trashProject(crew.project.id);
      await route.continue();
      await run;
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['CONFLICT', 'CONFLICT']);
      testControls.restoreProject(crew.project.id);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
    },
  },
];
