import type { CableSide } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import { found, Refusal } from '../Refusal.ts';
import { findWorkObject, type WorkPoint } from '../records/findWorkObject.ts';
import type { CableEndRecord, CableRecord, DirectionRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reopenDirections } from './changeMuffe.ts';
import { checkDuct } from './checkDuct.ts';
import { logActivity } from './logActivity.ts';

export interface NewCable {
  readonly a: WorkPoint;
  readonly b: WorkPoint;
  readonly lineIdentifier: string;
  /** Null if only the line is known so far. */
  readonly construction: { readonly rezizCount: number; readonly fibersPerTube: number } | null;
  /** The ducts in which end A and end B lie, or null if unknown. */
  readonly ductIds?: readonly [a: string | null, b: string | null];
  readonly fields?: Partial<
    Pick<
      CableRecord,
      'origin' | 'cableColor' | 'cableDesignation' | 'cableNote' | 'cableDrumId' | 'legacyLabel'
    >
  >;
}

/**
 * Creates a connection with its cable, both ends, the tubes, and a direction at each Muffe. The line identifier is
 * unique in the project, so that a creation sent twice makes only one cable.
 */
export function createCable(project: ProjectRecord, change: Change, input: NewCable): CableRecord {
  const { a, b, lineIdentifier, construction, ductIds = [null, null] } = input;
  found(findWorkObject(project, a));
  found(findWorkObject(project, b));
  if (a.id === b.id) throw new Refusal(409, 'SELF_CONNECTION');
  if ([...project.cables.values()].some((cable) => cable.lineIdentifier === lineIdentifier)) {
    throw new Refusal(409, 'CONNECTION_EXISTS');
  }
  checkDuct(project, ductIds[0], a);
  checkDuct(project, ductIds[1], b);
  const cable = makeCable(project, change, input);
  connectCable(project, change, cable);
  const action = construction === null ? 'CONNECTION_CREATED' : 'PHYSICAL_CABLE_CREATED';
  logActivity(project, change, action, 'CableConnection', cable.id, { lineIdentifier });
  return cable;
}

/** Creates a cable with its tubes, without connecting it to the network. */
export function makeCable(project: ProjectRecord, change: Change, input: NewCable): CableRecord {
  const { a, b, lineIdentifier, construction, ductIds = [null, null], fields } = input;
  const cable: CableRecord = {
    id: change.newId(),
    createdAt: change.at,
    updatedAt: change.at,
    version: 0,
    lineIdentifier,
    legacyLabel: false,
    rezizCount: null,
    fibersPerTube: null,
    origin: 'UNKNOWN',
    cableColor: null,
    cableDesignation: null,
    cableNote: null,
    cableDrumId: null,
    ...fields,
    ends: [createEnd(change, 'A', a, ductIds[0]), createEnd(change, 'B', b, ductIds[1])],
    tubeIds: [],
    kvzPlan: null,
  };
  if (construction !== null) constructCable(project, change, cable, construction);
  return cable;
}

export function connectCable(project: ProjectRecord, change: Change, cable: CableRecord): void {
  project.cables.set(cable.id, cable);
  for (const { point } of cable.ends) addDirection(project, change, cable, point);
}

/** Sets the number of a cable's fibres, and creates the tubes for them. Existing tubes keep their ids and names. */
export function constructCable(
  project: ProjectRecord,
  change: Change,
  cable: CableRecord,
  { rezizCount, fibersPerTube }: { readonly rezizCount: number; readonly fibersPerTube: number },
): void {
  const former = cable.tubeIds;
  cable.rezizCount = rezizCount;
  cable.fibersPerTube = fibersPerTube;
  cable.tubeIds = Array.from(
    { length: rezizCount / fibersPerTube },
    (_, index) => former[index] ?? change.newId(),
  );
  for (const id of former.slice(cable.tubeIds.length)) project.tubes.delete(id);
  for (const [index, id] of cable.tubeIds.entries()) {
    const designation = project.tubes.get(id)?.designation ?? null;
    project.tubes.set(id, {
      id,
      cableId: cable.id,
      number: index + 1,
      rezizCount: fibersPerTube,
      designation,
    });
  }
}

function createEnd(
  change: Change,
  side: CableSide,
  point: WorkPoint,
  microductId: string | null,
): CableEndRecord {
  return {
    id: change.newId(),
    side,
    point,
    updatedAt: change.at,
    version: 0,
    marker: null,
    markerIssue: null,
    physicalLabelInstalled: false,
    microductId,
  };
}

/** Adds the cable's direction if the object is a Muffe. Other objects have none. */
export function addDirection(
  project: ProjectRecord,
  change: Change,
  cable: CableRecord,
  point: WorkPoint,
): void {
  const muffe = project.muffen.get(point.id);
  if (muffe === undefined) return;
  const direction: DirectionRecord = {
    id: change.newId(),
    cableId: cable.id,
    createdAt: change.at,
    updatedAt: change.at,
    updatedById: null,
    version: 0,
    prepared: false,
    legacySpliced: false,
    cableLabelInstalled: false,
    cableLength: null,
    mikrorohrverband: null,
    bd: null,
    technicalNotes: null,
  };
  muffe.works.push(direction);
  reopenDirections(muffe);
}
