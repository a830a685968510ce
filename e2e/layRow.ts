import { createCable, type NewCable } from '../server/changes/createCable.ts';
import { createKvz } from '../server/changes/createKvz.ts';
import { createMuffe } from '../server/changes/createMuffe.ts';
import { createPop } from '../server/changes/createPop.ts';
import { createSchacht } from '../server/changes/createSchacht.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import type { StartedServer } from '../server/startServer.ts';

interface Cabinet {
  readonly name: string;
  /** The number of its closure. */
  readonly at: number;
  /** Numbers of the tubes that it uses. */
  readonly activeGroups: readonly number[];
}

/**
 * An unplanned network in an empty project: a POP, closures that each hang on an earlier one or on the POP (0), and
 * cabinets at them. All cables have 8 tubes.
 */
export function layRow({ store }: StartedServer, before: readonly number[], cabinets: readonly Cabinet[]) {
  const project = findDemoRecord(store.records.projects, 'name', 'Erlengrund');
  const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  const nowhere = { latitude: null, longitude: null };
  const lay = (lineIdentifier: string, a: NewCable['a'], b: NewCable['b']) => {
    const construction = { rezizCount: 96, fibersPerTube: 12 };
    return createCable(project, change, { a, b, lineIdentifier, construction });
  };

  const pop = createPop(project, change, { designation: 'PoP Erle', address: 'Erlenweg 0', note: null });
  const points: NewCable['a'][] = [{ kind: 'Pop', id: pop.id }];
  const closures = before.map((former, index) => {
    const number = index + 1;
    const place = { number: `S${number}`, address: `Muffenweg ${number}`, note: null, ...nowhere };
    const muffe = createMuffe(project, change, createSchacht(project, change, place).id, `M${number}`);
    const point = { kind: 'Muffe', id: muffe.id } as const;
    lay(`HK ${number}`, found(points[former]), point);
    points.push(point);
    return muffe;
  });
  const kvz = cabinets.map(({ name, at, activeGroups }, index) => {
    const place = { number: name, address: `Erlenweg ${index + 1}`, plannedCassettes: 8, ...nowhere };
    const cabinet = createKvz(project, change, place);
    const cable = lay(name, found(points[at]), { kind: 'Kvz', id: cabinet.id });
    cable.kvzPlan = { version: 0, activeGroups: [...activeGroups] };
    return cabinet;
  });
  return { project, pop, closures, kvz };
}
