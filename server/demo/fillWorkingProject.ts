/*
 * Fills one project with a network and then with the traces of work on it: splice plans, ticked
 * checklists, measured cable ends, comments and photos. The network is laid first and handed to
 * each later step, which changes its records in place. Comments come after the plans, since two of
 * them point to a splice of an approved plan. Each change is made through by, which sets the user
 * and how many days ago it happened.
 */
import type { ImportWarning } from '../../src/core/contracts/projects.ts';
import { addComment } from '../changes/addComment.ts';
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { countKvzCassettes, tickKvzItem } from '../changes/changeKvz.ts';
import { changeDirection, chooseMuffeCassettes, tickMuffeItem } from '../changes/changeMuffe.ts';
import { completeSplice, startSplice } from '../changes/changeSplice.ts';
import type { CableRecord, KvzRecord, MuffeRecord } from '../records/network.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { StoredFiles } from '../StoredFiles.ts';
import type { DemoDrums } from './addDrums.ts';
import { addPhotos } from './addPhotos.ts';
import { addPlan, carryOver } from './addPlan.ts';
import { layWorkingNetwork, type WorkingNetwork } from './layWorkingNetwork.ts';
import type { ChangeBy } from './makeDemoRecords.ts';

export interface WorkingPeople {
  /**
   * Makes a change in the name of a user, a given number of days ago; 0 stands for today.
   */
  readonly by: ChangeBy;
  readonly office: UserRecord;
  readonly crew1: UserRecord;
  readonly crew2: UserRecord;
  /**
   * Looked up by the drum's number when the cables are laid. A cable whose drum is not found gets
   * null.
   */
  readonly drums: DemoDrums;
  /** Takes the photos' bytes. */
  readonly files: StoredFiles;
}

/**
 * The project that crews work in: 60 objects. Around the closure M1 every state of field work can be found, at the
 * cabinets KVz 1 to 3 too; the other cabinets make the lists long.
 */
export function fillWorkingProject(project: ProjectRecord, people: WorkingPeople): void {
  const network = layWorkingNetwork(project, people);
  addSplicePlans(project, people, network);
  addFieldWork(project, people, network);
  addComments(project, people, network);
  addPhotos(project, people, network);
  // A copy, so that adding to or removing from the project's list leaves the shared constant as it
  // is.
  project.importWarnings = [...importWarnings];
}

const importWarnings: ImportWarning[] = [
  {
    code: 'HEADER_DETAIL_REZIZ_MISMATCH',
    message: 'Kopfzeile 144 Fasern, Detailplan 96 Fasern.',
    objectKey: 'KVz 1',
    lineage: { sheet: 'KVz 1', rowNumber: 4 },
  },
  {
    code: 'CONDUIT_NO_MICRODUCT_COLOR',
    message: 'Schutzrohr DN50 ohne Rohrfarbe.',
    objectKey: 'KVz 1',
    lineage: { sheet: 'Trassen', rowNumber: 27 },
  },
  { code: 'HOUSE_DROP_NO_OUTGOING_CABLE', message: 'M3 versorgt nur Hausanschlüsse.' },
];

/** The tubes of the trunk run from the POP through M1 to the cabinets; one of each state is among them. */
function addSplicePlans(project: ProjectRecord, people: WorkingPeople, network: WorkingNetwork): void {
  const { by, office, crew1, crew2 } = people;
  const { pop1, evs1, evs2, muffe1, muffe4, cables } = network;
  // One change for the superseded plan and the three approved ones, so all four carry the same
  // time, 30 days ago.
  const approval = by(office, 30);

  // Holds only the splice of trunk 2, the one that the next revision carries over.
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
  // Picks splices by their place in the list above, so reordering that list changes which tube
  // gets which state. The second one, trunk 2, matches the only splice of the former plan. Trunk 4
  // to 6 stay untouched.
  const [done, carried, started] = muffePlan.assignments;
  const [carriedFrom] = former.assignments;
  if (done) completeSplice(project, muffePlan, done, by(crew1, 6), { completed: true, version: 0 });
  if (carried && carriedFrom) {
    // Dated 20 days ago, before the 6 days of the splice above, so the carried work is the older
    // one.
    completeSplice(project, muffePlan, carried, by(crew2, 20), { completed: true, version: 0 });
    carryOver(carried, former, carriedFrom);
  }
  if (started) startSplice(project, muffePlan, started, by(crew1, 1), 0);

  // The second trunk belongs to this plan but has no splice in it.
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
  // Trunk 1 is done and trunk 2 started at the POP, while at M1 both are done. The two ends of a
  // tube are tracked in separate plans, so their states can differ.
  const [popDone, popStarted] = popPlan.assignments;
  if (popDone) completeSplice(project, popPlan, popDone, by(crew2, 5), { completed: true, version: 0 });
  if (popStarted) startSplice(project, popPlan, popStarted, by(crew2, 1), 0);
  // A draft next to the approved plan of the same POP. Code that looks for the plan in force has
  // to check the status, as addComments does.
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
  // Set directly on the record after the plan is added, to get an approved plan that is marked as
  // no longer fresh.
  stale.topologyFresh = false;
}

function addFieldWork(project: ProjectRecord, people: WorkingPeople, network: WorkingNetwork): void {
  const { by, crew1, crew2 } = people;
  const { muffe1, muffe4, kvz1, kvz3, others, cables } = network;

  // KVz 1 stays half done, with two items ticked and 5 of 12 cassettes, and KVz 3 has only its
  // pipes. The trunk 5 splice, which requires a ready cabinet, leads to KVz 3.
  tickKvz(project, kvz1, people, ['PIPES', 'GAS_STOPS']);
  countKvzCassettes(project, kvz1, by(crew1, 3), {
    plannedCassettes: 12,
    installedCassettes: 5,
    version: 0,
  });
  tickKvz(project, kvz3, people, ['PIPES']);
  // The others start at KVz 4, so rest begins with KVz 5 at index 0.
  const [first, ...rest] = others;
  if (first) finishKvz(project, first, people);
  // Of every five cabinets one is finished, one is partly ticked and three stay untouched: KVz 5,
  // 10 and 15 are finished, KVz 6, 11 and 16 have three items.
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
  // Only two directions of M1 are prepared; its other cables stay open.
  prepare(project, muffe1, cables.trunk, people);
  prepare(project, muffe1, cables.kvz1, people);

  // Sets the markers at the two ends of a cable. An end whose marker is null is skipped and stays
  // unmeasured. Labels lists the sides that have their label: with 'A', side B is recorded as not
  // labelled.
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
  // The markers count up from any start, so only their difference tells something: 395.25 - 40 =
  // 355.25.
  measure(cables.secondTrunk, 40, 395.25);
  measure(cables.kvz1, 20, 120.5, 'A');
  measure(cables.kvz1Second, 310, null);
  measure(cables.kvz3, 500, 620);
  measure(cables.former, 12, 90);
  // Reports an issue at an end that already has the marker 90. The version is read here, after
  // measure has changed the same end, so it is the current one.
  changeCableEnd(project, cables.former, cables.former.ends[1], by(crew2, 4), {
    markerIssue: 'Metrierung nicht lesbar',
    version: cables.former.ends[1].version,
  });
}

function addComments(project: ProjectRecord, people: WorkingPeople, network: WorkingNetwork): void {
  const { by, crew1, crew2 } = people;
  const { pop1, muffe1, kvz1 } = network;
  // M1 has a superseded plan and the POP has a draft besides the approved one. Without this filter
  // the search by owner could find the wrong plan; the former plan of M1 has no third splice at
  // all.
  const plans = [...project.plans.values()].filter((plan) => plan.status === 'APPROVED');
  // Gives the id of the owner's third splice, or undefined if there is no such plan or splice. At
  // M1 this is the started splice of trunk 3.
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

/**
 * Leaves out the cassettes, which are recorded as numbers through countKvzCassettes.
 */
type TickedCode = 'PIPES' | 'GAS_STOPS' | 'CABLE' | 'END_CAPS' | 'CABLE_PREPARATION';

function tickKvz(
  project: ProjectRecord,
  kvz: KvzRecord,
  { by, crew1 }: WorkingPeople,
  codes: readonly TickedCode[],
): void {
  for (const code of codes) tickKvzItem(project, kvz, by(crew1, 3), code, { completed: true, version: 0 });
}

/**
 * Ticks the five items and counts 4 of 4 cassettes. The planned number equals the one the cabinets
 * from KVz 4 on are created with, so the count doesn't change their plan.
 */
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
  // The closure keeps one entry per cable in works. If the cable has none, nothing is changed and
  // no error is raised.
  const direction = muffe.works.find((candidate) => candidate.cableId === cable.id);
  if (direction === undefined) return;
  changeDirection(project, muffe, direction, by(crew1, 7), { prepared: true, version: direction.version });
}
