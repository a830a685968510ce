import type { RouteTrace, TracedRoute } from '../../core/contracts/routeTrace.ts';
import { PROJECT_ID, testId } from '../../offline/testing/workFixtures.ts';

// Test data: an answer of the server, including everything that only the server knows.

const cable = { cableColor: null, calculatedLength: null, microductA: null, microductB: null };

/** A path from a cabinet through two closures to a POP. Only the first of its three splices is done. */
const splicedHalf: TracedRoute = {
  id: 'half',
  status: 'IN_PROGRESS',
  kvz: { id: testId('kvz'), label: 'KVz 7', address: 'Lindenallee 14', ready: true },
  pop: { id: testId('pop'), label: 'PoP Aue', address: 'Bahnhofstraße 2' },
  evs: { number: 2, cassette: 3, position: 'A', rezizRange: '25-36' },
  transitMuffeCount: 1,
  completedSplices: 1,
  totalSplices: 3,
  blockedReasons: [],
  warnings: ['CONTINUITY_DOCUMENTARY_ONLY'],
  steps: [
    {
      type: 'KVZ',
      id: testId('kvz'),
      label: 'KVz 7',
      address: 'Lindenallee 14',
      ready: true,
      installationComplete: true,
    },
    {
      ...cable,
      type: 'CABLE',
      id: testId('vk'),
      label: 'VK 7 Lindenallee',
      cableColor: 'WHITE',
      rezizCount: 48,
      tubeId: 'vk#3',
      tubeNumber: 3,
      tubePrefix: 'Bd',
      calculatedLength: '120.50',
      microductA: { bundle: 'MRV 14', number: 3, color: 'BLACK', identifier: 'links' },
      microductB: { bundle: 'MRV 2', number: 11, color: 'TRANSPARENT', identifier: null },
    },
    {
      type: 'MUFFE',
      id: testId('m1'),
      schachtNumber: 'S1',
      designation: 'M1',
      label: 'S1 · M1',
      address: 'Uferweg 3',
      isTransit: false,
      assignmentId: testId('a1'),
      state: 'COMPLETED',
      blockedReason: null,
      sourceTube: 3,
      targetTube: 1,
    },
    {
      ...cable,
      type: 'CABLE',
      id: testId('hk1'),
      label: testId('hk1'),
      cableColor: 'BLACK',
      rezizCount: 144,
      tubeId: 'hk1#1',
      tubeNumber: 1,
      tubePrefix: 'HK-Bd',
    },
    {
      type: 'MUFFE',
      id: testId('m2'),
      schachtNumber: 'S2',
      designation: 'M2',
      label: 'S2 · M2',
      address: null,
      isTransit: true,
      assignmentId: testId('a2'),
      state: 'BLOCKED',
      blockedReason: 'PLAN_NOT_ACTIVE',
      sourceTube: 1,
      targetTube: 5,
    },
    {
      type: 'POP_EVS',
      popId: testId('pop'),
      popLabel: 'PoP Aue',
      popAddress: 'Bahnhofstraße 2',
      assignmentId: testId('a3'),
      state: 'NOT_STARTED',
      blockedReason: null,
      evsNumber: 2,
      cassette: 3,
      position: 'A',
      rezizRange: '25-36',
    },
  ],
  continuities: [
    {
      sourceCableId: testId('vk'),
      sourceLabel: 'VK 7 Lindenallee',
      targetCableId: testId('hk1'),
      targetLabel: '',
    },
  ],
};

/** A path without steps or known ends, unless `members` contain them. */
export function testRoute(id: string, members: Partial<TracedRoute> = {}): TracedRoute {
  return {
    id,
    status: 'NOT_STARTED',
    kvz: null,
    pop: null,
    evs: null,
    transitMuffeCount: 0,
    completedSplices: 0,
    totalSplices: 0,
    blockedReasons: [],
    warnings: [],
    steps: [],
    continuities: [],
    ...members,
  };
}

export function testTrace(members: Partial<RouteTrace> = {}): RouteTrace {
  return {
    projectId: PROJECT_ID,
    root: { kind: 'Kvz', id: testId('kvz'), label: 'KVz 7' },
    source: 'SERVER',
    partialOffline: false,
    summary: {
      totalRoutes: 1,
      completeToPop: 1,
      completeToKvz: 1,
      withTransitMuffe: 1,
      reserves: 0,
      blocked: 0,
      incomplete: 0,
      conflicts: 0,
    },
    routes: [splicedHalf],
    warnings: ['STALE_PLAN'],
    bdLayout: {
      kvzId: testId('kvz'),
      kvzNumber: 'KVz 7',
      kvzAddress: 'Lindenallee 14',
      cables: [
        {
          cableId: testId('vk'),
          cableLabel: 'VK 7 Lindenallee',
          cableColor: 'WHITE',
          rezizCount: 48,
          workingBds: [{ number: 1 }, { number: 2 }],
          reserveBds: [{ number: 3, reserveStatus: 'STANDARD_RESERVE', referenceEvsNumber: 2, note: null }],
          ambiguousBds: [{ number: 4, reason: 'UNPLANNED' }],
          workingCount: 2,
          reserveCount: 1,
          totalCount: 4,
          needsProjectCheck: true,
          reasons: ['UNPLANNED_BD'],
        },
      ],
      totals: { cables: 1, workingCount: 2, reserveCount: 1, totalCount: 4, needsProjectCheck: true },
    },
    ...members,
  };
}
