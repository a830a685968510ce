import { createCable, type NewCable } from '../server/changes/createCable.ts';
import { createKvz } from '../server/changes/createKvz.ts';
import { createMuffe } from '../server/changes/createMuffe.ts';
import { createPop } from '../server/changes/createPop.ts';
import { createSchacht } from '../server/changes/createSchacht.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';

interface Cabinet {
  readonly name: string;
  /** Numbers of the tubes that the cabinet uses. */
  readonly activeGroups: readonly number[];
}

/**
 * Adds an unplanned network to an empty project: a POP, and a closure with cables to all cabinets. Each cable has 8
 * tubes.
 */
export function layNetwork({ store }: StartedServer, cabinets: readonly Cabinet[]) {
  const project = findDemoRecord(store.records.projects, 'name', 'Erlengrund');
  const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  const nowhere = { latitude: null, longitude: null };
  const lay = (lineIdentifier: string, a: NewCable['a'], b: NewCable['b']) => {
    const construction = { rezizCount: 96, fibersPerTube: 12 };
    return createCable(project, change, { a, b, lineIdentifier, construction });
  };

  const pop = createPop(project, change, { designation: 'PoP Erle', address: 'Erlenweg 0', note: null });
  const schacht = createSchacht(project, change, {
    number: 'S1',
    address: 'Muffenweg 1',
    note: null,
    ...nowhere,
  });
  const muffe = createMuffe(project, change, schacht.id, 'M1');
  const atMuffe = { kind: 'Muffe', id: muffe.id } as const;
  lay('HK 1', { kind: 'Pop', id: pop.id }, atMuffe);
  const kvz = cabinets.map(({ name, activeGroups }, index) => {
    const place = { number: name, address: `Erlenweg ${index + 1}`, plannedCassettes: 8, ...nowhere };
    const cabinet = createKvz(project, change, place);
    const cable = lay(name, atMuffe, { kind: 'Kvz', id: cabinet.id });
    cable.kvzPlan = { version: 0, activeGroups: [...activeGroups] };
    return cabinet;
  });
  return { project, pop, muffe, kvz };
}
