import { addComment } from '../changes/addComment.ts';
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { countKvzCassettes, tickKvzItem } from '../changes/changeKvz.ts';
import { changeDirection, chooseMuffeCassettes, tickMuffeItem } from '../changes/changeMuffe.ts';
import { completeSplice, startSplice } from '../changes/changeSplice.ts';
import { createBundle } from '../changes/createBundle.ts';
import { type CableInput, createCable } from '../changes/createCable.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createEvs, createPop } from '../changes/createPop.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import type { CableRecord, KvzRecord, MuffeRecord } from '../records/network.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { DemoDrums } from './addDrums.ts';
import { addPlan } from './addPlan.ts';
import type { ChangeBy } from './makeDemoRecords.ts';

export interface WorkingPeople {
  readonly by: ChangeBy;
  readonly office: UserRecord;
  readonly crew1: UserRecord;
  readonly crew2: UserRecord;
  readonly drums: DemoDrums;
}

/**
 * The project that crews work in: 60 objects. Around the closure M1 every state of field work can be found, at the
 * cabinets KVz 1 to 3 too; the other cabinets make the lists long.
 */
export function fillWorkingProject(project: ProjectRecord, people: WorkingPeople): void {
  const network = addNetwork(project, people);
  addSplicePlans(project, people, network);
  addFieldWork(project, people, network);
  addComments(project, people, network);
}

type Network = ReturnType<typeof addNetwork>;

function addNetwork(project: ProjectRecord, { by, office, drums }: WorkingPeople) {
  const change = by(office, 60);
  const place = (number: number) => ({ latitude: 52.5 + number / 2000, longitude: 13.4 + number / 1500 });
  const nowhere = { latitude: null, longitude: null };

  const pop1 = createPop(project, change, {
    designation: 'PoP Aue',
    address: 'Bahnhofstraße 1',
    note: 'Schlüssel bei der Hausverwaltung',
    ...place(0),
  });
  const pop2 = createPop(project, change, {
    designation: 'MFG Süd',
    address: 'Südring 12',
    note: null,
    physicalType: 'MFG',
    ...place(70),
  });
  const evs1 = createEvs(project, change, pop1.id, { number: 1, note: null });
  const evs2 = createEvs(project, change, pop1.id, { number: 2, note: null });
  evs1.occupancyConfirmedAt = change.at;

  const schacht1 = createSchacht(project, change, {
    number: 'S1',
    address: 'Auenstraße 4',
    note: 'Deckel schwer, zu zweit öffnen',
    ...place(2),
  });
  const schacht2 = createSchacht(project, change, {
    number: 'S2',
    address: 'Wiesenweg 9',
    note: null,
    ...nowhere,
  });
  const unnumbered = createSchacht(project, change, { address: 'Wiesenweg 20', note: null, ...place(5) });
  for (let number = 3; number <= 26; number += 1) {
    createSchacht(project, change, {
      number: `S${number}`,
      address: `Uferweg ${number}`,
      note: null,
      ...place(number),
    });
  }
  const muffe1 = createMuffe(project, change, schacht1.id, 'M1');
  const muffe2 = createMuffe(project, change, unnumbered.id, 'M2');
  const houseMuffe = createMuffe(project, change, schacht2.id, 'M3', [
    houseDrop(change.newId(), 1, 'Wiesenweg 11'),
    houseDrop(change.newId(), 2, 'Wiesenweg 13'),
  ]);
  const muffe4 = createMuffe(project, change, schacht1.id, 'M4');

  const kvz1 = createKvz(project, change, {
    number: 'KVz 1',
    address: 'Lindenallee 1',
    plannedCassettes: 12,
    ...place(10),
  });
  const kvz2 = createKvz(project, change, {
    number: 'KVz 2',
    address: 'Lindenallee 2',
    plannedCassettes: 4,
    ...nowhere,
  });
  const kvz3 = createKvz(project, change, {
    number: 'KVz 3',
    address: 'Lindenallee 3',
    plannedCassettes: 4,
    ...place(12),
  });
  createKvz(project, change, {
    number: change.newId(),
    address: 'Am Anger 5',
    plannedCassettes: 4,
    ...place(13),
  });
  const others: KvzRecord[] = [];
  for (let number = 4; number <= 53; number += 1) {
    const street = number <= 9 ? 'Lindenallee' : 'Gartenstraße';
    const address = `${street} ${number}`;
    others.push(
      createKvz(project, change, {
        number: `KVz ${number}`,
        address,
        plannedCassettes: 4,
        ...place(10 + number),
      }),
    );
  }

  const point = {
    pop1: { kind: 'Pop', id: pop1.id },
    pop2: { kind: 'Pop', id: pop2.id },
    muffe1: { kind: 'Muffe', id: muffe1.id },
    muffe2: { kind: 'Muffe', id: muffe2.id },
    houseMuffe: { kind: 'Muffe', id: houseMuffe.id },
    muffe4: { kind: 'Muffe', id: muffe4.id },
    kvz1: { kind: 'Kvz', id: kvz1.id },
    kvz3: { kind: 'Kvz', id: kvz3.id },
    kvz4: { kind: 'Kvz', id: others[0]?.id ?? '' },
  } as const;
  let line = 0;
  const lay = (
    a: CableInput['a'],
    b: CableInput['b'],
    rezizCount: number | null,
    fields: NonNullable<CableInput['fields']> = {},
  ) => {
    line += 1;
    const construction = rezizCount === null ? null : { rezizCount, fibersPerTube: 12 };
    return createCable(project, change, { a, b, lineIdentifier: `L-${line}`, construction, fields });
  };
  const cables = {
    trunk: lay(point.pop1, point.muffe1, 288, {
      cableDesignation: 'HK 1 Bahnhofstraße',
      origin: 'POP',
      cableColor: 'BLUE',
      cableDrumId: drums.get('DR-288-01')?.id ?? null,
    }),
    secondTrunk: lay(point.pop1, point.muffe2, 72, {
      cableDesignation: 'HK 2 Wiesenweg',
      origin: 'POP',
      cableColor: 'GREEN',
    }),
    kvz1: lay(point.muffe1, point.kvz1, 96, {
      cableDesignation: 'VK 1 Lindenallee',
      cableColor: 'YELLOW',
      cableDrumId: drums.get('DR-96-01')?.id ?? null,
    }),
    kvz1Second: lay(point.muffe1, point.kvz1, 48, {
      cableDesignation: 'VK 2 Lindenallee',
      cableColor: 'RED',
    }),
    kvz3: lay(point.muffe1, point.kvz3, 24, {
      cableDesignation: 'VK 3 Lindenallee',
      cableDrumId: drums.get('DR-24-01')?.id ?? null,
    }),
    transit: lay(point.muffe1, point.muffe2, 96, {
      cableDesignation: 'VK 4 Wiesenweg',
      cableColor: 'VIOLET',
    }),
    unknown: lay(point.muffe1, point.houseMuffe, null),
    former: lay(point.houseMuffe, point.muffe1, 48, {
      cableDesignation: 'Altkabel 7',
      origin: 'POP',
      legacyLabel: true,
    }),
    changed: lay(point.pop2, point.muffe4, 48, { cableDesignation: 'HK 3 Südring', origin: 'POP' }),
    changedOut: lay(point.muffe4, point.kvz4, 48, { cableDesignation: 'VK 5 Gartenstraße' }),
  };
  const bundle = createBundle(project, change, {
    designation: 'MRV 14 Aue',
    ductCount: 14,
    diameter: 10,
    note: null,
    locations: [
      { type: 'SCHACHT', id: schacht1.id },
      { type: 'KVZ', id: kvz1.id },
      { type: 'POP', id: pop1.id },
    ],
    extraMarkings: [
      { color: 'RED', identifier: 'Ring' },
      { color: 'GREEN', identifier: 'Doppelring' },
    ],
  });
  createBundle(project, change, {
    designation: 'MRV 12 Wiesenweg',
    ductCount: 12,
    diameter: 7,
    note: 'Rohr 12 gequetscht',
    locations: [{ type: 'SCHACHT', id: schacht2.id }],
    extraMarkings: [],
  });
  cables.kvz1.ends[0].microductId = bundle.ducts[0]?.id ?? null;
  cables.kvz1.ends[1].microductId = bundle.ducts[0]?.id ?? null;
  return { pop1, evs1, evs2, muffe1, muffe2, muffe4, kvz1, kvz2, kvz3, others, cables };
}

/** The tubes of the trunk run from the POP through M1 to the cabinets; one of each state is among them. */
function addSplicePlans(project: ProjectRecord, people: WorkingPeople, network: Network): void {
  const { by, office, crew1, crew2 } = people;
  const { pop1, evs1, evs2, muffe1, muffe4, cables } = network;
  const approval = by(office, 30);

  const former = addPlan(project, approval, {
    owner: { kind: 'Muffe', id: muffe1.id },
    status: 'SUPERSEDED',
    cables: [
      [cables.trunk, 'INCOMING'],
      [cables.kvz1, 'OUTGOING'],
    ],
    splices: [{ source: [cables.trunk, 2], target: [cables.kvz1, 2] }],
  });
  const muffePlan = addPlan(project, approval, {
    owner: { kind: 'Muffe', id: muffe1.id },
    revision: 2,
    replaces: former,
    status: 'APPROVED',
    cables: [
      [cables.trunk, 'INCOMING'],
      [cables.kvz1, 'OUTGOING'],
      [cables.kvz1Second, 'OUTGOING'],
      [cables.kvz3, 'OUTGOING'],
      [cables.transit, 'OUTGOING'],
    ],
    splices: [
      { source: [cables.trunk, 1], target: [cables.kvz1, 1] },
      { source: [cables.trunk, 2], target: [cables.kvz1, 2] },
      { source: [cables.trunk, 3], target: [cables.kvz1, 3] },
      { source: [cables.trunk, 4], target: [cables.kvz1Second, 1] },
      { source: [cables.trunk, 5], target: [cables.kvz3, 1], requiresKvzReady: true },
      // M2 has no plan, so nobody can tell which cabinet these fibres serve.
      { source: [cables.trunk, 6], target: [cables.transit, 1], requiresKvzReady: true },
    ],
  });
  const [done, carried, started] = muffePlan.assignments;
  const [carriedFrom] = former.assignments;
  if (done) completeSplice(project, muffePlan, done, by(crew1, 6), { completed: true, version: 0 });
  if (carried && carriedFrom) {
    completeSplice(project, muffePlan, carried, by(crew2, 20), { completed: true, version: 0 });
    carried.progress.completionSource = 'CARRIED';
    carried.progress.carriedFrom = {
      assignmentId: carriedFrom.id,
      planId: former.id,
      confirmedAt: approval.at,
      reason: 'Spleißung unverändert',
    };
  }
  if (started) startSplice(project, muffePlan, started, by(crew1, 1), 0);

  const popPlan = addPlan(project, approval, {
    owner: { kind: 'Pop', id: pop1.id },
    status: 'APPROVED',
    cables: [
      [cables.trunk, null],
      [cables.secondTrunk, null],
    ],
    splices: [
      { source: [cables.trunk, 1], position: [evs1, 1, 'A'] },
      { source: [cables.trunk, 2], position: [evs1, 1, 'B'] },
      { source: [cables.trunk, 3], position: [evs1, 2, 'A'] },
      { source: [cables.trunk, 4], position: [evs1, 2, 'B'] },
      { source: [cables.trunk, 5], position: [evs1, 3, 'A'], requiresKvzReady: true },
    ],
  });
  const [popDone, popStarted] = popPlan.assignments;
  if (popDone) completeSplice(project, popPlan, popDone, by(crew2, 5), { completed: true, version: 0 });
  if (popStarted) startSplice(project, popPlan, popStarted, by(crew2, 1), 0);
  addPlan(project, by(office, 2), {
    owner: { kind: 'Pop', id: pop1.id },
    revision: 2,
    replaces: popPlan,
    status: 'DRAFT',
    cables: [[cables.trunk, null]],
    splices: [{ source: [cables.trunk, 7], position: [evs2, 1, 'A'] }],
  });

  const stale = addPlan(project, approval, {
    owner: { kind: 'Muffe', id: muffe4.id },
    status: 'APPROVED',
    cables: [
      [cables.changed, 'INCOMING'],
      [cables.changedOut, 'OUTGOING'],
    ],
    splices: [{ source: [cables.changed, 1], target: [cables.changedOut, 1] }],
  });
  stale.topologyFresh = false;
}

function addFieldWork(project: ProjectRecord, people: WorkingPeople, network: Network): void {
  const { by, crew1, crew2 } = people;
  const { muffe1, muffe4, kvz1, kvz3, others, cables } = network;

  tickKvz(project, kvz1, people, ['PIPES', 'GAS_STOPS']);
  countKvzCassettes(project, kvz1, by(crew1, 3), {
    plannedCassettes: 12,
    installedCassettes: 5,
    version: 0,
  });
  tickKvz(project, kvz3, people, ['PIPES']);
  const [first, ...rest] = others;
  if (first) finishKvz(project, first, people);
  for (const [index, kvz] of rest.entries()) {
    if (index % 5 === 0) finishKvz(project, kvz, people);
    if (index % 5 === 1) tickKvz(project, kvz, people, ['PIPES', 'GAS_STOPS', 'CABLE']);
  }
  for (const object of [kvz1, first, muffe4]) {
    if (object) object.assigneeId = crew1.id;
  }

  for (const muffe of [muffe1, muffe4]) {
    tickMuffeItem(project, muffe, by(crew1, 8), 'ENCLOSURE', { completed: true, version: 0 });
  }
  chooseMuffeCassettes(project, muffe1, by(crew1, 8), { installedCassettes: 12, version: 0 });
  prepare(project, muffe1, cables.trunk, people);
  prepare(project, muffe1, cables.kvz1, people);

  const measure = (cable: CableRecord, markerA: number | null, markerB: number | null, labels = 'AB') => {
    for (const [end, marker] of [
      [cable.ends[0], markerA],
      [cable.ends[1], markerB],
    ] as const) {
      if (marker === null) continue;
      changeCableEnd(project, cable, end, by(crew2, 4), {
        marker,
        physicalLabelInstalled: labels.includes(end.side),
        version: end.version,
      });
    }
  };
  measure(cables.trunk, 1000, 1385);
  measure(cables.secondTrunk, 40, 395.25);
  measure(cables.kvz1, 20, 120.5, 'A');
  measure(cables.kvz1Second, 310, null);
  measure(cables.kvz3, 500, 620);
  measure(cables.former, 12, 90);
  changeCableEnd(project, cables.former, cables.former.ends[1], by(crew2, 4), {
    markerIssue: 'Metrierung nicht lesbar',
    version: cables.former.ends[1].version,
  });
}

function addComments(project: ProjectRecord, people: WorkingPeople, network: Network): void {
  const { by, crew1, crew2 } = people;
  const { pop1, muffe1, kvz1 } = network;
  const plans = [...project.plans.values()].filter((plan) => plan.status === 'APPROVED');
  const spliceOf = (ownerId: string) => plans.find((plan) => plan.ownerId === ownerId)?.assignments[2]?.id;
  const atKvz = { kind: 'Kvz', id: kvz1.id } as const;
  const atMuffe = { kind: 'Muffe', id: muffe1.id } as const;
  const atPop = { kind: 'Pop', id: pop1.id } as const;
  addComment(project, atKvz, by(crew1, 3), { text: 'Schlüssel klemmt, Fett mitbringen.' });
  addComment(project, atKvz, by(crew2, 2), { text: 'Rohr 3 noch ohne Endkappe.', itemCode: 'PIPES' });
  addComment(project, atMuffe, by(crew1, 2), { text: 'Dichtung erneuert.', checklistCode: 'ENCLOSURE' });
  addComment(project, atMuffe, by(crew2, 2), {
    text: 'Kabelreserve zu kurz.',
    workId: muffe1.works[1]?.id ?? null,
  });
  addComment(project, atMuffe, by(crew1, 1), {
    text: 'Dämpfung gemessen: 0,05 dB.',
    assignmentId: spliceOf(muffe1.id) ?? null,
  });
  addComment(project, atPop, by(crew2, 1), { text: 'Raum ist nur bis 18 Uhr zugänglich.' });
  addComment(project, atPop, by(crew1, 1), {
    text: 'Position bitte prüfen.',
    assignmentId: spliceOf(pop1.id) ?? null,
  });
}

type TickedCode = 'PIPES' | 'GAS_STOPS' | 'CABLE' | 'END_CAPS' | 'CABLE_PREPARATION';

function tickKvz(
  project: ProjectRecord,
  kvz: KvzRecord,
  { by, crew1 }: WorkingPeople,
  codes: readonly TickedCode[],
): void {
  for (const code of codes) tickKvzItem(project, kvz, by(crew1, 3), code, { completed: true, version: 0 });
}

function finishKvz(project: ProjectRecord, kvz: KvzRecord, people: WorkingPeople): void {
  tickKvz(project, kvz, people, ['PIPES', 'GAS_STOPS', 'CABLE', 'END_CAPS', 'CABLE_PREPARATION']);
  const counts = { plannedCassettes: 4, installedCassettes: 4, version: 0 };
  countKvzCassettes(project, kvz, people.by(people.crew1, 3), counts);
}

function prepare(
  project: ProjectRecord,
  muffe: MuffeRecord,
  cable: CableRecord,
  { by, crew1 }: WorkingPeople,
): void {
  const direction = muffe.works.find((candidate) => candidate.cableId === cable.id);
  if (direction === undefined) return;
  changeDirection(project, muffe, direction, by(crew1, 7), { prepared: true, version: direction.version });
}

function houseDrop(id: string, sourceTube: number, targetLabel: string) {
  return { id, sourceCable: 'Altkabel 7', sourceTube, fibers: 4, targetLabel, note: null };
}
