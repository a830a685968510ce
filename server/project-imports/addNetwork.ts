/*
 * Creates the places and cables of an import in the project and returns a lookup from each
 * record's key to the id it got. The records are created group by group, and each new id is stored
 * before the next record is read, so a later record can name an earlier one by its key. That fixes
 * the order: POPs before their EVS, shafts before closures, and all places before the cables that
 * end at them. Cables are linked to their upstream cable in a last pass. What the project has no
 * field for goes into notes or comments.
 */
import type {
  ImportCable,
  ImportModel,
  ImportMuffePlan,
  Lineage,
} from '../../src/core/contracts/importModel.ts';
import type { Change } from '../Change.ts';
import { addComment } from '../changes/addComment.ts';
import { planKvzGroups } from '../changes/changeCable.ts';
import { createCable } from '../changes/createCable.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createEvs, createPop } from '../changes/createPop.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { found } from '../Refusal.ts';
import type { HouseDropRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { noteOf } from './noteOf.ts';
import { refusingAt } from './RefusedRecord.ts';
import { describeDuct } from './readMicroduct.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** Returns the id of the object that was created from an imported record, by the record's key. */
export type IdOf = (key: string) => string;

/**
 * Translates the end kinds of the import model into the spelling that the project's records use.
 */
const kinds = { POP: 'Pop', MUFFE: 'Muffe', KVZ: 'Kvz' } as const;
/**
 * The import brings no coordinates to these calls, so shafts and cabinets start without a
 * position.
 */
const nowhere = { latitude: null, longitude: null };

/** Creates all places and cables of an import. */
export function addNetwork(
  project: ProjectRecord,
  change: Change,
  model: ImportModel,
  language: IssueLanguage,
): IdOf {
  const ids = new Map<string, string>();
  // The map is read at the time of the call, so this function can be passed around while the map
  // is still being filled. A key counts as found only once its record has been created.
  const idOf: IdOf = (key) => found(ids.get(key));
  const addEach = <Part extends { readonly key: string; readonly lineage: Lineage }>(
    parts: readonly Part[],
    create: (part: Part) => { readonly id: string },
  ) => {
    // The id is stored after the creation returns, so a record can't refer to itself or to a later
    // one of its group. The lineage goes along so that a refusal can be tied to the record that
    // caused it.
    for (const part of parts) ids.set(part.key, refusingAt(part.lineage, () => create(part)).id);
  };

  addEach(model.pops, ({ designation, physicalType, address, note }) =>
    createPop(project, change, { designation, physicalType, address: address || null, note }),
  );
  addEach(model.evsUnits, ({ number, popKey, panelNumber, note }) => {
    const evs = createEvs(project, change, idOf(popKey), {
      number,
      note: noteOf(language, note, { panel: panelNumber }),
    });
    // A new EVS is certainly empty, so its occupancy counts as confirmed.
    evs.occupancyConfirmedAt = change.at;
    return evs;
  });
  addEach(model.schachts, ({ number, address, metadata, note }) =>
    createSchacht(project, change, { number, address, note: noteOf(language, note, metadata), ...nowhere }),
  );
  addEach(model.muffes, (muffe) => {
    const { key, schachtKey, designation, role, note } = muffe;
    // A closure without a plan gets an empty list. Then 0 drops equal 0 splices, and the role of
    // the record alone decides below. With 3 assignments of which 2 lead to houses, it doesn't
    // count as a house distribution.
    const splices = model.muffePlans.find(({ muffeKey }) => muffeKey === key)?.assignments ?? [];
    const drops = splices.filter(({ targetKind }) => targetKind === 'HOUSE_DROP');
    const { id } = createMuffe(
      project,
      change,
      idOf(schachtKey),
      designation,
      drops.map((drop) => readHouseDrop(model, drop, change)),
      // A closure only counts as a house distribution if no cable is spliced onto another there.
      role === 'HOUSE_DISTRIBUTION' && drops.length === splices.length,
    );
    // A closure has no field for a note.
    if (note) addComment(project, { kind: 'Muffe', id }, change, { text: note });
    return { id };
  });
  addEach(model.kvzs, ({ number, address, plannedCassettes, metadata, note }) =>
    createKvz(project, change, {
      ...{ number, address, plannedCassettes },
      note: noteOf(language, note, metadata),
      ...nowhere,
    }),
  );
  // Runs after all places, because both ends of a cable are looked up by their ids.
  addEach(model.cables, (cable) => layCable(project, change, cable, idOf, language));
  // A separate pass, since the upstream cable may come later in the list than the cable it feeds.
  for (const { key, loopUpstreamCableKey } of model.cables) {
    if (!loopUpstreamCableKey) continue;
    project.continuities.push({ sourceCableId: idOf(loopUpstreamCableKey), targetCableId: idOf(key) });
  }
  return idOf;
}

/** Returns the tube of a closure that supplies a house. */
function readHouseDrop(
  { cables }: ImportModel,
  { sourceCableKey, sourceTube, houseDropDescription, note }: ImportMuffePlan['assignments'][number],
  { newId }: Change,
): HouseDropRecord {
  // Looks in the model and not in the project, because closures are created before the cables. The
  // house drop therefore stores the designation and fibre count, not a cable id.
  const cable = found(cables.find(({ key }) => key === sourceCableKey));
  return {
    id: newId(),
    sourceCable: cable.cableDesignation,
    sourceTube,
    fibers: cable.fibersPerTube,
    targetLabel: houseDropDescription ?? '',
    note,
  };
}

function layCable(
  project: ProjectRecord,
  change: Change,
  record: ImportCable,
  idOf: IdOf,
  language: IssueLanguage,
) {
  const { endA, endB, lineIdentifier, rezizCount, fibersPerTube, origin, cableColor } = record;
  const { cableDesignation, note, microduct, designLengthMeters } = record;
  // Both belong in the note: the bundle of the duct is unknown, and a planned length isn't a measured one.
  const facts = { duct: describeDuct(microduct), length: designLengthMeters && `${designLengthMeters} m` };
  const cable = createCable(project, change, {
    a: { kind: kinds[endA.kind], id: idOf(endA.key) },
    b: { kind: kinds[endB.kind], id: idOf(endB.key) },
    lineIdentifier,
    construction: { rezizCount, fibersPerTube },
    fields: { origin, cableColor, cableDesignation, cableNote: noteOf(language, note, facts) },
  });
  // It is enough that one of the two ends is a cabinet. Only the active groups are planned here,
  // with the version the cable has just after its creation.
  if ([endA.kind, endB.kind].includes('KVZ')) {
    const activeGroups = record.kvzActiveGroups;
    planKvzGroups(project, cable, change, { cableVersion: cable.version, activeGroups });
  }
  return cable;
}
