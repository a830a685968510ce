/*
 * Presents the records of a project as import entries, with names where the records hold ids.
 * listKnown picks the function for a kind from fieldsByKind, which turns each record into an id
 * and its fields. Kinds that refer to other records go through nameReferences, which looks up each
 * id in the project. Lists are built anew on every call and reflect the project at that moment.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import { findCable } from '../records/findCable.ts';
import { findDraft, findPosition } from '../records/findPlan.ts';
import { nameCable } from '../records/nameCable.ts';
import type { ProjectRecord } from '../records/project.ts';

/** An object of the project with the fields of an import entry, and with names in place of record ids. */
export interface KnownObject {
  readonly id: string;
  readonly fields: FieldValues;
}

export function listKnown(project: ProjectRecord, kind: ImportEntryKind): KnownObject[] {
  return fieldsByKind[kind](project).map(([id, fields]) => ({ id, fields }));
}

type Listed = readonly [id: string, fields: FieldValues];

/**
 * Typed by all entry kinds, so a new kind doesn't compile until it is listed here.
 */
const fieldsByKind: Readonly<Record<ImportEntryKind, (project: ProjectRecord) => Listed[]>> = {
  // The note appears as `description`, unlike in the other kinds.
  Kvz: ({ kvz }) =>
    [...kvz.values()].map(({ id, number, address, latitude, longitude, note }) => [
      id,
      { number, address, latitude, longitude, description: note },
    ]),
  Schacht: ({ schachts }) =>
    [...schachts.values()].map(({ id, number, address, note }) => [id, { number, address, note }]),
  Muffe: (project) =>
    [...project.muffen.values()].map(({ id, designation, schachtId }) => [
      id,
      { designation, ...nameReferences(project, { schachtId }) },
    ]),
  Pop: ({ pops }) =>
    [...pops.values()].map(({ id, designation, address, note }) => [id, { designation, address, note }]),
  // The Pop supplies two fields here, `popDesignation` and `ownerDesignation`, since
  // nameReferences also treats it as a possible owner.
  Evs: (project) =>
    [...project.evs.values()].map(({ id, number, popId, note }) => [
      id,
      { number, ...nameReferences(project, { popId }), note },
    ]),
  // The designation and the line identifier go into a single name, so `lineIdentifier` is not a
  // field of its own here.
  CableConnection: ({ cables }) =>
    [...cables.values()].map(
      ({ id, lineIdentifier, cableDesignation, rezizCount, fibersPerTube, ...cable }) => [
        id,
        {
          cableDesignation: nameCable({ cableDesignation, lineIdentifier }),
          rezizCount,
          fibersPerTube,
          note: cable.cableNote,
        },
      ],
    ),
  // The count is derived from the ducts: a bundle with 7 ducts gets a `ductCount` of 7.
  MicroductBundle: ({ bundles }) =>
    [...bundles.values()].map(({ id, designation, ducts, diameter, note }) => [
      id,
      { designation, ductCount: ducts.length, diameter, note },
    ]),
  // Ducts are stored inside their bundle, so each one takes over the bundle's designation. A
  // recorded colour takes precedence over the regular one.
  Microduct: ({ bundles }) =>
    [...bundles.values()].flatMap(({ designation: bundleDesignation, ducts }) =>
      ducts.map(
        ({ id, number, color, recordedColor, identifier, diameter, note }): Listed => [
          id,
          { bundleDesignation, number, recordedColor: recordedColor ?? color, identifier, diameter, note },
        ],
      ),
    ),
  // The owner's id is passed as both `muffeId` and `popId`, and the lookup that succeeds supplies
  // the owner's name. Plans that are neither a draft nor approved are left out.
  SpliceAssignment: (project) =>
    [...project.plans.values()]
      // Skip the approved plan if there is a draft, which also contains the splices of the plan that it replaces.
      .filter(
        ({ status, ownerId }) =>
          status === 'DRAFT' || (status === 'APPROVED' && !findDraft(project, ownerId)),
      )
      .flatMap(({ ownerId, assignments }) =>
        assignments.map(
          ({ id, note, ...splice }): Listed => [
            id,
            { ...nameReferences(project, { ...splice, muffeId: ownerId, popId: ownerId }), note },
          ],
        ),
      ),
};

/** Replaces record ids by the names of the objects. */
export function nameReferences(project: ProjectRecord, values: FieldValues): FieldValues {
  // Missing and null ids become an empty string, so the lookups below need no checks of their own.
  const idOf = (field: string) => String(values[field] ?? '');
  const [source, target] = [tubeOf(project, idOf('sourceTubeId')), tubeOf(project, idOf('targetTubeId'))];
  const { evs, cassette, position } = findPosition(project, {
    evsId: idOf('evsId'),
    cassetteId: idOf('cassetteId'),
    positionId: idOf('positionId'),
  });
  const muffe = project.muffen.get(idOf('muffeId'));
  const pop = project.pops.get(idOf('popId'));
  // A Muffe's own Schacht takes precedence over a `schachtId` among the values.
  const names = {
    schachtNumber: project.schachts.get(muffe?.schachtId ?? idOf('schachtId'))?.number,
    popDesignation: pop?.designation,
    bundleDesignation: project.bundles.get(idOf('bundleId'))?.designation,
    ownerDesignation: muffe?.designation ?? pop?.designation,
    ...{ cableDesignation: source?.cable, tubeNumber: source?.number },
    ...{ targetCableDesignation: target?.cable, targetTubeNumber: target?.number },
    ...{ evsNumber: evs?.number, cassetteNumber: cassette?.number, positionCode: position?.code },
  };
  // Ids are dropped even if nothing was found for them, so no record id gets into the result.
  const told = Object.entries(values).filter(([field]) => !field.endsWith('Id'));
  // Names that weren't found are removed here, as an undefined one would overwrite a told value
  // below. With a known source tube, its cable's name replaces a told `cableDesignation`; without
  // one, the told name stays.
  const found = Object.entries(names).filter(([, name]) => name !== undefined);
  return Object.fromEntries([...told, ...found]);
}

/**
 * Returns nothing unless both the tube and its cable exist, so a tube number never appears without
 * its cable.
 */
function tubeOf(project: ProjectRecord, tubeId: string) {
  const tube = project.tubes.get(tubeId);
  const cable = tube && findCable(project, tube.cableId);
  return cable && { cable: nameCable(cable), number: tube.number };
}
