/*
 * Lays new cables from an existing closure to a PoP and to existing cabinets, then joins their
 * tubes in one running sequence. The tubes of all trunks are put in a row, cut to the wanted
 * number and dealt out to the branches in order. The project must already contain the closure, the
 * PoP and the cabinets KVz 1 to KVz 13.
 */
import { createCable } from '../../server/changes/createCable.ts';
import { addPlan, type DemoSplice } from '../../server/demo/addPlan.ts';
import { findDemoRecord } from '../../server/findDemoRecord.ts';
import type { Store } from '../../server/Store.ts';

const splices = 150;
const [tubesOfTrunk, tubesOfBranch] = [24, 12];

/** Approves a plan with 150 splices for the closure that has many directions. Returns the path of its splices. */
export function addLargePlan(store: Store): string {
  const { records } = store;
  const project = findDemoRecord(records.projects, 'name', 'Dorfring');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const pop = findDemoRecord(project.pops, 'designation', 'PoP Altdorf');
  const change = store.changeBy(findDemoRecord(records.users, 'login', 'office'));
  const here = { kind: 'Muffe', id: muffe.id } as const;
  const lay = (name: string, b: { readonly kind: 'Pop' | 'Kvz'; readonly id: string }, tubes: number) =>
    createCable(project, change, {
      ...{ a: here, b, lineIdentifier: name, fields: { cableDesignation: name } },
      construction: { rezizCount: tubes * 12, fibersPerTube: 12 },
    });
  // Rounded up, so that the tubes suffice: 150 / 24 gives 7 trunks with 168 tubes, of which the
  // last 18 stay free.
  const trunks = Array.from({ length: Math.ceil(splices / tubesOfTrunk) }, (_, index) =>
    lay(`HK ${index + 11} Dorfring`, { kind: 'Pop', id: pop.id }, tubesOfTrunk),
  );
  // 150 / 12 gives 13 branches. Twelve are filled, and the last takes 6 splices.
  const branches = Array.from({ length: Math.ceil(splices / tubesOfBranch) }, (_, index) => {
    const kvz = findDemoRecord(project.kvz, 'number', `KVz ${index + 1}`);
    return lay(`VK ${index + 41} Dorfring`, { kind: 'Kvz', id: kvz.id }, tubesOfBranch);
  });
  addPlan(project, change, {
    owner: here,
    status: 'APPROVED',
    cables: [
      ...trunks.map((cable) => [cable, 'INCOMING'] as const),
      ...branches.map((cable) => [cable, 'OUTGOING'] as const),
    ],
    splices: trunks
      .flatMap((trunk) => trunk.tubeIds.map((_, index) => [trunk, index + 1] as const))
      .slice(0, splices)
      .flatMap((source, index): DemoSplice[] => {
        // The last index, 149, leads to the branch at 12 and its tube 149 % 12 + 1 = 6, with tube
        // 6 of the seventh trunk as the source. Since the number of branches is rounded up from
        // the same `splices`, a branch exists for each index.
        const branch = branches[Math.floor(index / tubesOfBranch)];
        return branch ? [{ source, target: [branch, (index % tubesOfBranch) + 1] }] : [];
      }),
  });
  return `/projects/${project.id}/muffen/${muffe.id}/splice-map`;
}
