/*
 * Builds one closure with many cables through the ordinary change functions, so that the records
 * get linked as they would be in use. The POP, both shafts, both closures and three bundles come
 * first, because the cables refer to their ids. The list of targets then drives one loop, in which
 * the position of a target decides its line identifier, its duct and how far its work has come.
 * Dorfring and its cabinets must already exist.
 */
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { changeDirection } from '../changes/changeMuffe.ts';
import { createBundle } from '../changes/createBundle.ts';
import { createCable, type NewCable } from '../changes/createCable.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createPop } from '../changes/createPop.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { Demo } from './Demo.ts';
import { placeInProject } from './placeOnMap.ts';

/**
 * Adds a closure with 30 directions to Dorfring: to the POP, to another closure, and to 28 cabinets. The
 * construction of the last two cables is unknown.
 */
export function addLargeClosure({ records, by, office, crew1 }: Demo): void {
  const project = findDemoRecord(records.projects, 'name', 'Dorfring');
  const change = by(office, 40);
  const pop = createPop(project, change, { designation: 'PoP Altdorf', address: 'Dorfring 1', note: null });
  const addSchacht = (number: string, address: string, place: number) =>
    createSchacht(project, change, {
      number,
      address,
      note: null,
      ...placeInProject(records, project, place),
    });
  // The cabinets of Dorfring take places 1 to 210, so the shafts use 0 and 211.
  const schacht = addSchacht('S1', 'Dorfring 2', 0);
  const muffe = createMuffe(project, change, schacht.id, 'M1');
  const next = createMuffe(project, change, addSchacht('S2', 'Dorfring 90', 211).id, 'M2');
  // Three bundles of 12 give 36 ducts in one flat list, enough for one duct per cable.
  const ducts = ['Nord', 'Ost', 'Süd'].flatMap((side) => {
    const { ducts } = createBundle(project, change, {
      designation: `MRV 12 ${side}`,
      ductCount: 12,
      diameter: 7,
      note: null,
      locations: [{ type: 'SCHACHT', id: schacht.id }],
      extraMarkings: [],
    });
    return ducts;
  });

  const here = { kind: 'Muffe', id: muffe.id } as const;
  const targets: (readonly [NewCable['b'], string, number | null])[] = [
    [{ kind: 'Pop', id: pop.id }, 'HK 1 Dorfring', 288],
    [{ kind: 'Muffe', id: next.id }, 'VK 1 Dorfring', 96],
  ];
  // KVz 1 becomes the third target and so gets VK 2 and D-3; KVz 28 gets VK 29 and D-30.
  for (let number = 1; number <= 28; number += 1) {
    const kvz = findDemoRecord(project.kvz, 'number', `KVz ${number}`);
    targets.push([{ kind: 'Kvz', id: kvz.id }, `VK ${number + 1} Dorfring`, number <= 26 ? 48 : null]);
  }
  for (const [index, [b, cableDesignation, rezizCount]] of targets.entries()) {
    const cable = createCable(project, change, {
      a: here,
      b,
      lineIdentifier: `D-${index + 1}`,
      construction: rezizCount === null ? null : { rezizCount, fibersPerTube: 12 },
      ductIds: [ducts[index]?.id ?? null, null],
      fields: { cableDesignation },
    });
    // Creating the cable has added its direction to the closure, so the newest entry is the one to
    // continue with.
    const direction = muffe.works.at(-1);
    // Only the first six cables get crew work.
    if (index >= 6 || !direction) continue;
    for (const end of cable.ends) {
      // The A end is at this closure and keeps marker 100. The other end varies: 340 for index 0,
      // 415 for index 5.
      const marker = end.side === 'A' ? 100 : 340 + 15 * index;
      changeCableEnd(project, cable, end, by(crew1, 6), {
        marker,
        physicalLabelInstalled: true,
        version: end.version,
      });
    }
    // Taken after both cable ends have changed, so that the call gets the version the direction
    // has by then.
    const { version } = direction;
    changeDirection(project, muffe, direction, by(crew1, 5), {
      prepared: true,
      legacySpliced: index < 3,
      version,
    });
  }
}
