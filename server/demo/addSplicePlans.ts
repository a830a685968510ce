/*
 * Creates approved, superseded and draft plans for three owners, and then moves some of their
 * splices on. The three steps don't build on each other, but all need the places, cables and EVS
 * to exist, which they find by designation or number. Within a step the plan comes first, as
 * completing or starting a splice needs the plan's assignments. These are picked by position, so
 * the order of the splices in a plan decides which state they end up in.
 */
import { completeSplice, startSplice } from '../changes/changeSplice.ts';
import { createCable } from '../changes/createCable.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { addPlan, carryOver } from './addPlan.ts';
import type { Demo } from './Demo.ts';

/**
 * Adds the plans that lead the trunk's tubes from the POP through M1 to the cabinets, with splices in every state.
 */
export function addSplicePlans(demo: Demo): void {
  planM1(demo);
  planPop(demo);
  planM4(demo);
}

function planM1({ site, by, office, crew1, crew2 }: Demo): void {
  const approval = by(office, 30);
  const owner = { kind: 'Muffe', id: findDemoRecord(site.muffen, 'designation', 'M1').id } as const;
  const cable = (name: string) => findDemoRecord(site.cables, 'cableDesignation', name);
  const trunk = cable('HK 1 Bahnhofstraße');
  const [toKvz1, toKvz1Second] = [cable('VK 1 Lindenallee'), cable('VK 2 Lindenallee')];
  const [toKvz3, toM2] = [cable('VK 3 Lindenallee'), cable('VK 4 Wiesenweg')];

  // Has to be created first, since the next revision refers to it. Its one splice joins the same
  // two tubes as the second splice of that revision, which makes it the counterpart for carryOver.
  const former = addPlan(site, approval, {
    owner,
    status: 'SUPERSEDED',
    cables: [
      [trunk, 'INCOMING'],
      [toKvz1, 'OUTGOING'],
    ],
    splices: [{ source: [trunk, 2], target: [toKvz1, 2] }],
  });
  const plan = addPlan(site, approval, {
    owner,
    revision: 2,
    replaces: former,
    status: 'APPROVED',
    cables: [
      [trunk, 'INCOMING'],
      [toKvz1, 'OUTGOING'],
      [toKvz1Second, 'OUTGOING'],
      [toKvz3, 'OUTGOING'],
      [toM2, 'OUTGOING'],
    ],
    splices: [
      { source: [trunk, 1], target: [toKvz1, 1] },
      { source: [trunk, 2], target: [toKvz1, 2] },
      { source: [trunk, 3], target: [toKvz1, 3] },
      { source: [trunk, 4], target: [toKvz1Second, 1] },
      { source: [trunk, 5], target: [toKvz3, 1], requiresKvzReady: true },
      // M2 has no plan, so the cabinet that these fibres serve is unknown.
      { source: [trunk, 6], target: [toM2, 1], requiresKvzReady: true },
    ],
  });
  // Follows the order of the splices above: tube 1 is completed, tube 2 carried over and tube 3
  // started. Tubes 4 to 6 stay as they were planned. A splice inserted at the front would shift
  // all of this by one.
  const [done, carried, started] = plan.assignments;
  const [carriedFrom] = former.assignments;
  if (done) completeSplice(site, plan, done, by(crew1, 6), { completed: true, version: 0 });
  if (carried && carriedFrom) {
    // Completed 20 days ago by the other crew, and so after the approval 30 days ago but well
    // before the splice of tube 1.
    completeSplice(site, plan, carried, by(crew2, 20), { completed: true, version: 0 });
    carryOver(carried, former, carriedFrom);
  }
  if (started) startSplice(site, plan, started, by(crew1, 2), 0);
}

function planPop({ site, by, office, crew2 }: Demo): void {
  const owner = { kind: 'Pop', id: findDemoRecord(site.pops, 'designation', 'PoP Aue').id } as const;
  const trunk = findDemoRecord(site.cables, 'cableDesignation', 'HK 1 Bahnhofstraße');
  const secondTrunk = findDemoRecord(site.cables, 'cableDesignation', 'HK 2 Wiesenweg');
  const [evs1, evs2] = [findDemoRecord(site.evs, 'number', 1), findDemoRecord(site.evs, 'number', 2)];

  const plan = addPlan(site, by(office, 30), {
    owner,
    status: 'APPROVED',
    cables: [
      [trunk, null],
      [secondTrunk, null],
    ],
    splices: [
      { source: [trunk, 1], position: [evs1, 1, 'A'] },
      { source: [trunk, 2], position: [evs1, 1, 'B'] },
      { source: [trunk, 3], position: [evs1, 2, 'A'] },
      { source: [trunk, 4], position: [evs1, 2, 'B'] },
      { source: [trunk, 5], position: [evs1, 3, 'A'], requiresKvzReady: true },
    ],
  });
  // Skips the first assignment, so tube 2 is started here and tube 1 stays open, although M1 has
  // completed it.
  const [, started] = plan.assignments;
  if (started) startSplice(site, plan, started, by(crew2, 2), 0);
  // This is the draft that addProposals finds by its owner and status. The proposal marked as
  // resolved there names the same tube 7, EVS 2, cassette 1 and position A as the splice below, so
  // the two have to change together.
  addPlan(site, by(office, 2), {
    owner,
    revision: 2,
    replaces: plan,
    status: 'DRAFT',
    cables: [[trunk, null]],
    splices: [{ source: [trunk, 7], position: [evs2, 1, 'A'] }],
  });
}

/** The plan is outdated, since a cable was added after its approval. */
function planM4({ site, by, office }: Demo): void {
  const muffe = { kind: 'Muffe', id: findDemoRecord(site.muffen, 'designation', 'M4').id } as const;
  const incoming = findDemoRecord(site.cables, 'cableDesignation', 'HK 3 Südring');
  const outgoing = findDemoRecord(site.cables, 'cableDesignation', 'VK 5 Gartenstraße');
  addPlan(site, by(office, 30), {
    owner: muffe,
    status: 'APPROVED',
    cables: [
      [incoming, 'INCOMING'],
      [outgoing, 'OUTGOING'],
    ],
    splices: [{ source: [incoming, 1], target: [outgoing, 1] }],
  });
  // Has to come after the plan, whose list of cables is fixed above with HK 3 and VK 5. The date,
  // five days ago against 30 for the approval, tells the same story.
  createCable(site, by(office, 5), {
    a: muffe,
    b: { kind: 'Kvz', id: findDemoRecord(site.kvz, 'number', 'KVz 4').id },
    lineIdentifier: `L-${site.cables.size + 1}`,
    construction: null,
  });
}
