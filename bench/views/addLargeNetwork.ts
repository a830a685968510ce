/*
 * Builds a town straight in a server's store, as one large project for benchmarks. Points come
 * first, because a cable needs both of its ends. Trunk cables then chain the closures into rows,
 * branch cables lead from closures to cabinets, and cross cables join cabinets. The splice plans
 * come last and find their cables by position in the arrays, so the order within these arrays
 * matters.
 */
import type { Change } from '../../server/Change.ts';
import { createCable } from '../../server/changes/createCable.ts';
import { createKvz } from '../../server/changes/createKvz.ts';
import { createMuffe } from '../../server/changes/createMuffe.ts';
import { createPop } from '../../server/changes/createPop.ts';
import { createProject } from '../../server/changes/createProject.ts';
import { createSchacht } from '../../server/changes/createSchacht.ts';
import { addPlan, spliceRange } from '../../server/demo/addPlan.ts';
import { nowhere, placeOnMap } from '../../server/demo/placeOnMap.ts';
import { findDemoRecord } from '../../server/findDemoRecord.ts';
import type { WorkPoint } from '../../server/records/findWorkObject.ts';
import type { CableRecord } from '../../server/records/network.ts';
import type { ProjectRecord } from '../../server/records/project.ts';
import type { Store } from '../../server/Store.ts';

/**
 * The points add up to 2 + 60 + 800 = 862, a number that the topology benchmark has written out in
 * its label. `cables` is the total of all three kinds, so 1000 - 60 - 800 leaves 140 cross cables.
 */
const [pops, closures, cabinets, cables] = [2, 60, 800, 1000];
const closuresInRow = 5;
const splicesOfClosure = 12;
const streets = ['Ahornweg', 'Bachstraße', 'Dorfanger', 'Eichenallee', 'Feldweg', 'Gartenstraße'];

/**
 * Adds a town: rows of closures behind two POPs, cabinets at each closure, and further cables between cabinets.
 * Every third cabinet has no position yet. Returns the project's id.
 */
export function addLargeNetwork(store: Store): string {
  const { records } = store;
  const office = findDemoRecord(records.users, 'login', 'office');
  const change = store.changeBy(office);
  const project = createProject(records, change, office.companyId, {
    name: 'Großstadt',
    locality: 'Musterstadt',
    description: null,
    status: 'ACTIVE',
  });

  const popPoints = count(pops).map((number): WorkPoint => {
    const about = { designation: `PoP ${number}`, address: addressOf(number), note: null };
    return { kind: 'Pop', id: createPop(project, change, { ...about, ...placeOnMap(number) }).id };
  });
  const muffePoints = count(closures).map((number) => addClosure(project, change, number));
  const kvzPoints = count(cabinets).map((number) => addCabinet(project, change, number));

  const trunks = muffePoints.map((muffe, at) => {
    // 60 closures make 12 rows of 5. Position 0 starts a row at the first POP, 5 at the second, 10
    // at the first again; the positions between hang on the closure before them.
    const isFirst = at % closuresInRow === 0;
    const from = isFirst ? popPoints[(at / closuresInRow) % pops] : muffePoints[at - 1];
    return lay(project, change, `HK ${at + 1}`, [from, muffe], 24);
  });
  // The remainder deals the cabinets out in turn. As 800 is 13 * 60 + 20, a closure gets 13 or 14
  // of them.
  const branches = kvzPoints.map((kvz, at) =>
    lay(project, change, `VK ${at + 1}`, [muffePoints[at % closures], kvz], 2),
  );
  // Numbers start at 1 but serve as array positions here, so number 1 joins KVz 2 and KVz 62, both
  // at closure M2. The second position goes up to 200 and has to stay below the number of
  // cabinets, or `lay` throws.
  for (const number of count(cables - trunks.length - branches.length)) {
    // The next cabinet at the same closure.
    const ends = [kvzPoints[number], kvzPoints[number + closures]] as const;
    lay(project, change, `QK ${number}`, ends, 1);
  }
  for (const [at, trunk] of trunks.entries()) {
    // The same remainder as for the branches above finds the cables that start at this closure.
    // The first 12 of them are spliced, to the trunk's numbers 1 to 12.
    const own = branches.filter((_, index) => index % closures === at).slice(0, splicesOfClosure);
    addPlan(project, change, {
      owner: { kind: 'Muffe', id: muffePoints[at]?.id ?? '' },
      status: 'APPROVED',
      cables: [[trunk, 'INCOMING'], ...own.map((cable) => [cable, 'OUTGOING'] as const)],
      splices: own.flatMap((cable, tube) => spliceRange([trunk, tube + 1], [cable, 1], 1)),
    });
  }
  return project.id;
}

function addClosure(project: ProjectRecord, change: Change, number: number): WorkPoint {
  const about = { number: `S${number}`, address: addressOf(number), note: null, ...placeOnMap(number) };
  const schacht = createSchacht(project, change, about);
  return { kind: 'Muffe', id: createMuffe(project, change, schacht.id, `M${number}`).id };
}

function addCabinet(project: ProjectRecord, change: Change, number: number): WorkPoint {
  const place = number % 3 === 0 ? nowhere : placeOnMap(number);
  const about = { number: `KVz ${number}`, address: addressOf(number), plannedCassettes: 8, ...place };
  return { kind: 'Kvz', id: createKvz(project, change, about).id };
}

function lay(
  project: ProjectRecord,
  change: Change,
  name: string,
  [a, b]: readonly [WorkPoint | undefined, WorkPoint | undefined],
  tubes: number,
): CableRecord {
  // A position past the end of an array gives undefined, which must not become the end of a cable.
  if (!a || !b) throw new Error(`${name} has an end nowhere`);
  return createCable(project, change, {
    ...{ a, b, lineIdentifier: name, fields: { cableDesignation: name } },
    construction: { rezizCount: tubes * 12, fibersPerTube: 12 },
  });
}

function addressOf(number: number): string {
  return `${streets[number % streets.length]} ${number}`;
}

function count(things: number): number[] {
  // Counts from 1, so count(3) is [1, 2, 3]. A negative number gives an empty list.
  return Array.from({ length: things }, (_, at) => at + 1);
}
