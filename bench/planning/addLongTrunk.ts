/*
 * Creates the closure, its PoP, the cabinets and the cables one by one, all with a single change
 * of the user `office`, and then adds one plan over them. Each cable has the closure as its end
 * `a`, so only the plan tells the incoming trunk from the outgoing cables. The cable to KVz 1 is
 * laid like the others but left out of the plan, so its tubes and every second one of the trunk
 * remain without a splice.
 */
import { createCable } from '../../server/changes/createCable.ts';
import { createKvz } from '../../server/changes/createKvz.ts';
import { createMuffe } from '../../server/changes/createMuffe.ts';
import { createPop } from '../../server/changes/createPop.ts';
import { createSchacht } from '../../server/changes/createSchacht.ts';
import { addPlan, type DemoSplice } from '../../server/demo/addPlan.ts';
import { findDemoRecord } from '../../server/findDemoRecord.ts';
import type { CableRecord } from '../../server/records/network.ts';
import type { Store } from '../../server/Store.ts';

const tubesOfTrunk = 512;
const tubesOfCabinet = 8;

/**
 * Adds a closure with a long trunk. Its draft splices every second tube to cabinets, and one more cabinet isn't
 * planned yet. Returns the path of the closure's planning.
 */
export function addLongTrunk(store: Store): string {
  const { records } = store;
  const project = findDemoRecord(records.projects, 'name', 'Erlengrund');
  const change = store.changeBy(findDemoRecord(records.users, 'login', 'office'));
  const place = { latitude: null, longitude: null };
  const about = { address: 'Erlenweg 1', note: null, ...place };
  const pop = createPop(project, change, { designation: 'PoP', ...about });
  const muffe = createMuffe(
    project,
    change,
    createSchacht(project, change, { number: 'S', ...about }).id,
    'M',
  );
  const here = { kind: 'Muffe', id: muffe.id } as const;
  // The number of tubes is passed on through `rezizCount`, at twelve per tube: the trunk's 512
  // give 6144, a cabinet's 8 give 96.
  const lay = (name: string, b: { readonly kind: 'Pop' | 'Kvz'; readonly id: string }, tubes: number) =>
    createCable(project, change, {
      ...{ a: here, b, lineIdentifier: name, fields: { cableDesignation: name } },
      construction: { rezizCount: tubes * 12, fibersPerTube: 12 },
    });
  const layToCabinet = (number: number): CableRecord => {
    const kvz = createKvz(project, change, {
      number: `KVz ${number}`,
      address: `Erlenweg ${number}`,
      plannedCassettes: 8,
      ...place,
    });
    const cable = lay(`VK ${number}`, { kind: 'Kvz', id: kvz.id }, tubesOfCabinet);
    cable.kvzPlan = { activeGroups: Array.from({ length: tubesOfCabinet }, (_, at) => at + 1), version: 0 };
    return cable;
  };

  const trunk = lay('HK', { kind: 'Pop', id: pop.id }, tubesOfTrunk);
  // Half of 512 tubes at 8 per cabinet makes 32 cabinets, KVz 2 to KVz 33. The offset of 2 leaves
  // number 1 to the cabinet that isn't planned.
  const spliced = Array.from({ length: tubesOfTrunk / 2 / tubesOfCabinet }, (_, at) => layToCabinet(at + 2));
  layToCabinet(1);
  addPlan(project, change, {
    owner: here,
    status: 'DRAFT',
    cables: [[trunk, 'INCOMING'], ...spliced.map((cable) => [cable, 'OUTGOING'] as const)],
    splices: spliced.flatMap((cable, at) =>
      cable.tubeIds.map((_, tube): DemoSplice => {
        // Tubes count from 1, and every second one is skipped: the first cable gets 1, 3 and so on
        // up to 15, the second starts at (1 * 8 + 0) * 2 + 1 = 17, and the last tube of the last
        // cable gets 511.
        const source = (at * tubesOfCabinet + tube) * 2 + 1;
        return { source: [trunk, source], target: [cable, tube + 1] };
      }),
    ),
  });
  return `/projects/${project.id}/splice-planning/muffen/${muffe.id}`;
}
