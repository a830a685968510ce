/*
 * Describes objects that are already in the project with the field names of import items, so that
 * both can be compared and referred to in the same way. Each lister turns the records of one kind
 * into `ExistingObject`s and replaces the ids of related objects by keys from `existingKey`.
 * `readExistingKey` in findReferred.ts takes these keys apart again. The lists are built anew on
 * every call, which is why `referredIn` and `matchesIn` keep them per kind.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ApplicationKind } from '../../src/core/contracts/importApplication.ts';
import { found } from '../Refusal.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { CableRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describePoint } from '../views/describePoint.ts';
import { describeRun } from '../views/describeRun.ts';

/** An object of the project, described by the same fields as an item of an import. */
export interface ExistingObject {
  readonly id: string;
  /**
   * References in here are keys made by `existingKey`, not bare ids.
   */
  readonly fields: FieldValues;
  /** Name of the object that contains this one, or the run of a cable. */
  readonly ownerLabel: string | null;
}

/** The key by which fields of an import refer to an existing object. */
export function existingKey(kind: ApplicationKind, id: string): string {
  // The id `p1` of a Pop gives `existing:Pop:p1`. Readers split at the colons and use the third
  // part, so an id that contains a colon would be cut short.
  return `existing:${kind}:${id}`;
}

export function keyOfPoint({ kind, id }: WorkPoint): string {
  return existingKey(kind, id);
}

/** Lists the objects of a kind that items of an import can be linked to. */
export function listExisting(project: ProjectRecord, kind: ApplicationKind): ExistingObject[] {
  // Kinds without a lister, `CableContinuity` and `SpliceAssignment`, give an empty list, so
  // nothing can be linked to them.
  return listers[kind]?.(project) ?? [];
}

export function findExisting(
  project: ProjectRecord,
  kind: ApplicationKind,
  id: string | null,
): ExistingObject | undefined {
  // Builds the whole list to find one object. An `id` of null matches nothing.
  return listExisting(project, kind).find((existing) => existing.id === id);
}

const locationKinds = { SCHACHT: 'Schacht', KVZ: 'Kvz', POP: 'Pop' } as const;

const listers: Partial<Record<ApplicationKind, (project: ProjectRecord) => ExistingObject[]>> = {
  Pop: ({ pops }) =>
    [...pops.values()].map(({ id, designation, address, note }) => {
      return { id, fields: { designation, address, note }, ownerLabel: null };
    }),
  Schacht: ({ schachts }) =>
    [...schachts.values()].map(({ id, number, address, note }) => {
      return { id, fields: { number, address, note }, ownerLabel: null };
    }),
  Kvz: ({ kvz }) =>
    [...kvz.values()].map(({ id, number, address, note }) => {
      // The note is called `description` here, as in the contract that creates a Kvz.
      return { id, fields: { number, address, description: note }, ownerLabel: null };
    }),
  Muffe: ({ muffen, schachts }) =>
    [...muffen.values()].map(({ id, designation, schachtId }) => {
      const fields = { designation, schachtKey: existingKey('Schacht', schachtId) };
      return { id, fields, ownerLabel: found(schachts.get(schachtId)).number };
    }),
  Evs: ({ evs, pops }) =>
    [...evs.values()].map(({ id, number, popId, note }) => {
      const fields = { number, popKey: existingKey('Pop', popId), note };
      return { id, fields, ownerLabel: found(pops.get(popId)).designation };
    }),
  CableConnection: (project) =>
    [...project.cables.values()].map((cable) => {
      const points = cable.ends.map(({ point }) => point);
      return { id: cable.id, fields: describeCable(cable), ownerLabel: describeRun(project, points) };
    }),
  MicroductBundle: ({ bundles }) =>
    [...bundles.values()].map(({ id, designation, diameter, ducts, locations: [location], note }) => {
      // Only the first location is described. A bundle without locations has no `locationKey`.
      const locationKey = location && existingKey(locationKinds[location.type], location.objectId);
      // Counts the ducts that are really there.
      const fields = { designation, ductCount: ducts.length, diameter, locationKey, note };
      return { id, fields, ownerLabel: null };
    }),
  Microduct: ({ bundles }) =>
    [...bundles.values()].flatMap((bundle) =>
      bundle.ducts.map(({ id, number, color, recordedColor, note }) => {
        const bundleKey = existingKey('MicroductBundle', bundle.id);
        // The recorded colour wins over the duct's own, so a later import is compared with what
        // was read before.
        const fields = { bundleKey, number, color: recordedColor ?? color, note };
        return { id, fields, ownerLabel: bundle.designation };
      }),
    ),
  // Reserves belong to plans. Those in plans with a status other than `APPROVED` or `DRAFT` are
  // left out.
  SpliceReserve: (project) =>
    [...project.plans.values()]
      .filter(({ status }) => status === 'APPROVED' || status === 'DRAFT')
      .flatMap(({ ownerKind, ownerId, reserves }) =>
        reserves.map(({ id, tubeId, note }) => {
          const owner = { kind: ownerKind, id: ownerId };
          // A reserve stores only the id of its tube, whereas an import names the cable and the
          // tube's number.
          const { cableId, number } = found(project.tubes.get(tubeId));
          const sourceCableKey = existingKey('CableConnection', cableId);
          const fields = { sourceCableKey, ownerKey: keyOfPoint(owner), sourceTube: number, note };
          return { id, fields, ownerLabel: describePoint(project, owner).label };
        }),
      ),
};

/**
 * The first end is A and gives the source duct, the second is B and gives the target duct.
 * `createCable` is given the ducts in this order too.
 */
function describeCable({ ends: [a, b], ...cable }: CableRecord): FieldValues {
  const { cableDesignation, lineIdentifier, rezizCount, fibersPerTube, cableNote: note } = cable;
  return {
    ...{ cableDesignation, lineIdentifier, rezizCount, fibersPerTube, note },
    endAKey: keyOfPoint(a.point),
    endBKey: keyOfPoint(b.point),
    sourceDuctKey: a.microductId && existingKey('Microduct', a.microductId),
    targetDuctKey: b.microductId && existingKey('Microduct', b.microductId),
  };
}
