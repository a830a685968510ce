/*
 * Builds two branches of the same shape, each from the POP through two closures to a cabinet, and
 * then stages a change to the middle cable of the second. Closures and the POP come first, since
 * cables need both of their ends, and plans need the cables. The branch returns its middle cable
 * so that the change can be staged with that cable's id and version. The project and its cabinets
 * KVz 1 and KVz 2 must exist beforehand.
 */
import { completeSplice } from '../changes/changeSplice.ts';
import { completeDraft } from '../changes/completeDraft.ts';
import { createCable, type NewCable } from '../changes/createCable.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createPop } from '../changes/createPop.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { stageTopology } from '../changes/stageTopology.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { CableRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { addPlan, spliceRange } from './addPlan.ts';
import type { Demo } from './Demo.ts';
import { placeOnMap } from './placeOnMap.ts';

/**
 * Adds two branches to Gartenstadt. The cable between M1 and M2 can be changed. For the cable between M3 and M4 a
 * technical change is prepared that leads it to M5, with complete drafts.
 */
export function addTechnicalChange(demo: Demo): void {
  const project = findDemoRecord(demo.records.projects, 'name', 'Gartenstadt');
  const change = demo.by(demo.office, 40);
  // Returns the closure in the form that a cable takes as its end. The number names everything: 3
  // gives S3, Gartenweg 3, M3 and placeOnMap(83).
  const addClosure = (number: number) => {
    const place = {
      number: `S${number}`,
      address: `Gartenweg ${number}`,
      note: null,
      ...placeOnMap(80 + number),
    };
    const schacht = createSchacht(project, change, place);
    return { kind: 'Muffe', id: createMuffe(project, change, schacht.id, `M${number}`).id } as const;
  };
  // M5 isn't part of a branch. It is there for the staged change to lead to.
  const [m1, m2, m3, m4, m5] = [addClosure(1), addClosure(2), addClosure(3), addClosure(4), addClosure(5)];
  const pop = createPop(project, change, { designation: 'PoP Garten', address: 'Gartenweg 1', note: null });
  const popPoint = { kind: 'Pop', id: pop.id } as const;
  addBranch(demo, project, 1, popPoint, m1, m2);
  const cable = addBranch(demo, project, 2, popPoint, m3, m4);
  const preparation = demo.by(demo.office, 1);
  // The first end stays at M3 and the second moves from M4 to M5.
  stageTopology(demo, project, preparation, cable.id, {
    version: cable.version,
    mode: 'CORRECT',
    a: { type: 'MUFFE', id: m3.id, microductId: null },
    b: { type: 'MUFFE', id: m5.id, microductId: null },
    reason: 'Kabel endet laut Aufmaß in M5',
    newRole: 'INCOMING',
    reserveNewEnds: true,
    swapSides: false,
    orientationConfirmed: true,
  });
  // The branches add approved plans, so the drafts met here come from the staging, apart from any
  // that the project had before.
  for (const draft of project.plans.values()) {
    if (draft.status === 'DRAFT') completeDraft(project, draft, preparation.newId);
  }
}

/** Connects the POP through two closures to a cabinet, partly spliced. Returns the cable between the closures. */
function addBranch(
  { by, office, crew1 }: Demo,
  project: ProjectRecord,
  number: number,
  pop: NewCable['a'],
  near: NewCable['a'],
  far: NewCable['a'],
): CableRecord {
  const change = by(office, 40);
  const lay = (a: NewCable['a'], b: NewCable['b'], cableDesignation: string) =>
    createCable(project, change, {
      a,
      b,
      lineIdentifier: cableDesignation,
      construction: { rezizCount: 48, fibersPerTube: 12 },
      fields: { cableDesignation, origin: a.kind === 'Pop' ? 'POP' : 'DISTRIBUTION' },
    });
  const kvz = { kind: 'Kvz', id: findDemoRecord(project.kvz, 'number', `KVz ${number}`).id } as const;
  const trunk = lay(pop, near, `HK ${number} Gartenweg`);
  const between = lay(near, far, `VK ${number} Gartenweg`);
  // Adding 2 keeps the designations apart: the first branch has VK 1 and VK 3, the second VK 2 and
  // VK 4.
  const last = lay(far, kvz, `VK ${number + 2} Gartenweg`);
  // The middle cable appears twice, as the outgoing one at the near closure and as the incoming
  // one at the far closure.
  for (const [owner, incoming, outgoing] of [
    [near, trunk, between],
    [far, between, last],
  ] as const) {
    const plan = addPlan(project, by(office, 30), {
      owner: { kind: 'Muffe', id: owner.id },
      status: 'APPROVED',
      cables: [
        [incoming, 'INCOMING'],
        [outgoing, 'OUTGOING'],
      ],
      splices: spliceRange([incoming, 1], [outgoing, 1], 3),
    });
    // Of the three splices in each plan the first is completed, so tube 1 is spliced through both
    // closures while tubes 2 and 3 are still open.
    const [done] = plan.assignments;
    if (done) completeSplice(project, plan, done, by(crew1, 5), { completed: true, version: 0 });
  }
  return between;
}
