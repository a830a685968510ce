import type { EntryValue } from '../../../dev/offline/listFieldEntries.ts';
import { findDemoRecord } from '../../../server/findDemoRecord.ts';
import { found } from '../../../server/Refusal.ts';
import { TestClient } from '../../../server/TestClient.ts';
import { type Crew, cabinet, closureCable } from '../createCrew.ts';
import { expect } from '../crewTest.ts';
import { catchRequest } from '../requests.ts';
import { listQueue, listStates, runSync } from '../tabSteps.ts';
import { type Fault, MINUTE } from './Fault.ts';

/**
 * A crew enters a value and reverts it. A colleague's value must survive that, even if it equals the reverted one.
 */
export const takenBackFaults: readonly Fault[] = [
  ...(['no failure', 'the first request never arrives', 'the first answer gets lost'] as const).map(
    (fault) => ({
      moment: 'Value entered and reverted, while a colleague has entered it, too',
      fault,
      play: async (crew: Crew) => {
        const { testControls } = crew.server;
        const tab = await crew.startWork();
        const works = await listWorks(crew);
        for (const { place, values } of works) {
          for (const value of values) await crew.enter(tab, ...place, value);
        }
        const isFirstLost = fault === 'the first request never arrives';
        if (isFirstLost) {
          testControls.injectFault({ path: '/batch$', what: { type: 'HANG_UP' } });
          await runSync(tab);
        }
        for (const { enterOnline } of works) await enterOnline();
        if (fault === 'the first answer gets lost') {
          testControls.injectFault({ path: '/batch$', what: { type: 'LOSE_ANSWER' } });
          await runSync(tab);
        }
        await crew.letPass(MINUTE);
        await runSync(tab);
        for (const { place, values, read } of works) expect(read(), place[1]).toBe(values[0]);
        const states = (await listQueue(tab)).map(({ syncStatus }) => syncStatus);
        expect(states).toEqual(
          works.flatMap(({ values }) => ['SYNCED', 'CONFLICT', ...values.slice(2).map(() => 'PENDING')]),
        );
      },
    }),
  ),
  ...(['unchanged', 'with "ALREADY_SATISFIED"'] as const).map((way) => ({
    moment: 'Item checked and unchecked',
    fault: `the first answer gets lost, and the service repeats it ${way}`,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      await crew.enter(tab, kvz, 'END_CAPS', true);
      crew.server.testControls.injectFault({ path: '/batch$', what: { type: 'LOSE_ANSWER' } });
      await runSync(tab);
      await crew.enter(tab, kvz, 'END_CAPS', false);
      if (way !== 'unchanged') {
        await crew.context.route(
          /\/offline\/batch$/,
          async (route) => {
            const response = await route.fetch();
            const { results } = await response.json();
            for (const { result } of results) result.resolution = 'ALREADY_SATISFIED';
            await route.fulfill({ response, json: { results } });
          },
          { times: 1 },
        );
      }
      await crew.letPass(MINUTE);
      await runSync(tab);
      expect(await listStates(tab)).toEqual(['SYNCED', 'SYNCED']);
      expect(crew.project.kvz.get(kvz)?.checklist.find(({ code }) => code === 'END_CAPS')?.completed).toBe(
        false,
      );
    },
  })),
  {
    moment: 'Drum chosen that a colleague has already set',
    fault: 'the user chooses another one before the answer arrives',
    play: async (crew) => {
      const tab = await crew.startWork();
      const drum = found((await listWorks(crew)).find(({ place }) => place[1].endsWith('drum')));
      const [first = null, second = null] = drum.values;
      await drum.enterOnline();
      await crew.enter(tab, ...drum.place, first);
      const batch = await catchRequest(crew, '/offline/batch');
      const run = runSync(tab);
      const route = await batch.caught;
      await crew.enter(tab, ...drum.place, second);
      await route.continue();
      await run;
      expect(await listStates(tab)).toEqual(['SYNCED', 'CONFLICT']);
      expect(drum.read()).toBe(first);
    },
  },
  {
    moment: 'Closure item checked and unchecked, both refused',
    fault: 'the crew has them replayed on the server’s current data',
    play: async (crew) => {
      const tab = await crew.startWork();
      const muffe = findDemoRecord(crew.project.muffen, 'designation', 'M1');
      const item = muffe.checklist.find(({ completed }) => !completed);
      if (!item) throw new Error('The demo company has changed');
      const { code } = item;
      // A colleague has already checked and unchecked the item, which has incremented its version.
      for (const completed of [true, false]) {
        await changeOnline(crew, `muffen/${muffe.id}/checklist/${code}`, {
          completed,
          version: item.version,
        });
      }
      await crew.enter(tab, muffe.id, code, true);
      await crew.enter(tab, muffe.id, code, false);
      await runSync(tab);
      await tab.evaluate((id) => window.device.layer.replayStaleChecklists(id), crew.project.id);
      expect(await listStates(tab)).toEqual(['CONFLICT', 'PENDING']);
      expect(item.completed).toBe(false);
    },
  },
  ...(['never arrived', 'arrived'] as const).map((fault) => ({
    moment: 'Item checked and unchecked, sent in one batch by an older build',
    fault: `no answer, the batch ${fault}`,
    play: async (crew: Crew) => {
      const tab = await crew.startWork();
      const kvz = cabinet(crew.project);
      await crew.enter(tab, kvz, 'END_CAPS', true);
      await crew.enter(tab, kvz, 'END_CAPS', false);
      const operations = (await listQueue(tab)).map(({ wire }) => wire);
      const item = crew.project.kvz.get(kvz)?.checklist.find(({ code }) => code === 'END_CAPS');
      await tickOnline(crew, kvz, 'END_CAPS');
      if (fault === 'arrived') {
        const device = await TestClient.signedIn(crew.server.address, 'crew1');
        await device.send('POST', `/projects/${crew.project.id}/offline/batch`, { operations });
      }
      const patch = { syncStatus: 'RETRYABLE_ERROR', lastError: 'NETWORK_ERROR', retryCount: 1 } as const;
      await tab.evaluate(
        (patches) => window.device.layer.patchOperations(patches),
        operations.map(({ operationId: id }) => ({ id, patch })),
      );
      await runSync(tab);
      // If the batch has arrived, the colleague's value is already replaced, and the crew has nothing to decide.
      const hasArrived = fault === 'arrived';
      expect(await listStates(tab)).toEqual(['SYNCED', hasArrived ? 'SYNCED' : 'CONFLICT']);
      expect(item?.completed).toBe(!hasArrived);
    },
  })),
];

interface Work {
  readonly place: readonly [objectId: string, label: string];
  /** The values that the crew enters one after another. The colleague enters the first of them, too. */
  readonly values: readonly EntryValue[];
  readonly enterOnline: () => Promise<void>;
  readonly read: () => unknown;
}

async function listWorks(crew: Crew): Promise<Work[]> {
  const { server, project } = crew;
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const { muffe, cable: label } = closureCable(project);
  const cable = findDemoRecord(project.cables, 'cableDesignation', label);
  const other = findDemoRecord(project.cables, 'cableDesignation', 'VK 1 Lindenallee');
  const [drum = '', second = ''] = [...server.store.records.companies.values()].flatMap(({ drums }) => [
    ...drums.keys(),
  ]);
  const count = kvz.installedCassettes;
  const tickOf = (code: string) => kvz.checklist.find((item) => item.code === code)?.completed;
  return [
    {
      place: [kvz.id, 'END_CAPS'],
      values: [true, false],
      enterOnline: () => tickOnline(crew, kvz.id, 'END_CAPS'),
      read: () => tickOf('END_CAPS'),
    },
    {
      place: [kvz.id, 'CABLE'],
      values: [true, false, true, false],
      enterOnline: () => tickOnline(crew, kvz.id, 'CABLE'),
      read: () => tickOf('CABLE'),
    },
    {
      place: [kvz.id, 'CASSETTES'],
      values: [count + 1, count],
      enterOnline: async () => {
        const { plannedCassettes, cassetteVersion: version } = kvz;
        const counts = { plannedCassettes, installedCassettes: count + 1, version };
        await changeOnline(crew, `kvz/${kvz.id}/cassettes`, counts);
      },
      read: () => kvz.installedCassettes,
    },
    {
      place: [muffe, `${label} A drum`],
      values: [drum, second],
      enterOnline: async () => {
        const { version } = cable.ends[1];
        await changeOnline(crew, `cables/${cable.id}/ends/B`, { cableDrumId: drum, version });
      },
      read: () => cable.cableDrumId,
    },
    {
      place: [kvz.id, `${other.cableDesignation} B`],
      values: [2, 3],
      enterOnline: async () => {
        const { version } = other.ends[1];
        const reading = { marker: 2, physicalLabelInstalled: true, version };
        await changeOnline(crew, `cables/${other.id}/ends/B`, reading);
      },
      read: () => other.ends[1].marker,
    },
  ];
}

async function tickOnline(crew: Crew, kvzId: string, code: string): Promise<void> {
  const item = crew.project.kvz.get(kvzId)?.checklist.find((candidate) => candidate.code === code);
  await changeOnline(crew, `kvz/${kvzId}/checklist/${code}`, { completed: true, version: item?.version });
}

async function changeOnline({ server, project }: Crew, path: string, body: object): Promise<void> {
  const colleague = await TestClient.signedIn(server.address, 'office');
  const answer = await colleague.send('PATCH', `/projects/${project.id}/${path}`, body);
  expect(answer).toMatchObject({ status: 200 });
}
