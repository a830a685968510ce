/*
 * Turns the loose field values of an import item into a checked function that creates the object
 * in a project. Each kind pairs a zod contract with a creation step. The contract runs as soon as
 * `readCreation` is called, while the project changes only when the returned function is called.
 * This lets `findFaults` use the same contracts as a mere test. References stay keys until
 * creation, when `locate` turns them into ids, so the objects that an item refers to have to be
 * created before it.
 */
import { z } from 'zod';
import { BundleInput } from '../../src/core/contracts/bundles.ts';
import { construction, hasWholeTubes, lineIdentifier } from '../../src/core/contracts/cables.ts';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import { ColorCode } from '../../src/core/contracts/enumerations.ts';
import { note } from '../../src/core/contracts/fields.ts';
import type { ApplicationKind } from '../../src/core/contracts/importApplication.ts';
import { placeInput } from '../../src/core/contracts/kvz.ts';
import { MuffeInput } from '../../src/core/contracts/muffe.ts';
import { EvsInput, PopInput } from '../../src/core/contracts/pops.ts';
import type { Change } from '../Change.ts';
import { addComment } from '../changes/addComment.ts';
import { changeDuct } from '../changes/changeDuct.ts';
import { createBundle } from '../changes/createBundle.ts';
import { createCable } from '../changes/createCable.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createEvs, createPop } from '../changes/createPop.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { found } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { stableId } from '../views/stableId.ts';

/** Returns the created or existing object that a field refers to. Throws if it doesn't exist yet. */
export type Locate = (key: string) => { readonly kind: ApplicationKind; readonly id: string };

/** Returns the id of the created object. Null for splices and reserves, which are proposed to a plan later. */
type Create = (project: ProjectRecord, change: Change, locate: Locate) => string | null;

/** Returns a function that creates an object with these values, or undefined if values are missing or invalid. */
export function readCreation(kind: ApplicationKind, fields: FieldValues): Create | undefined {
  // Calling this has no effect on the project, even if the values are valid.
  return creatableKinds[kind](fields);
}

/**
 * Ties the input type of a creation step to its contract. The returned type no longer mentions
 * `Input`, so kinds with different inputs fit into one table.
 */
function defineKind<Input>(
  contract: z.ZodType<Input>,
  create: (project: ProjectRecord, change: Change, input: Input, locate: Locate) => string | null,
): (fields: FieldValues) => Create | undefined {
  return (fields) => {
    // `data` is undefined if parsing fails, and that becomes the result. Keys that a contract
    // doesn't list are dropped by `z.object`, so an item may carry more fields than its kind
    // needs.
    const { data } = contract.safeParse(fields);
    return data && ((project, change, locate) => create(project, change, data, locate));
  };
}

/**
 * Only the form of a key is checked here. Whether its object exists shows when `locate` is called.
 */
const reference = z.string();
/**
 * A missing note becomes null instead of making the whole item invalid.
 */
const text = note.default(null);
/**
 * Counts from 1, so `listSuggestions` subtracts 1 to get the index of a tube.
 */
const tube = z.int().min(1);
const { extraMarkings, locations: _, ...bundle } = BundleInput.shape;
const { cableDesignation, rezizCount, fibersPerTube } = construction;
/**
 * The reverse of `locationKinds` in existingObjects.ts. Both need the same pairs, or a bundle
 * would be read back at another kind of place.
 */
const locationTypes = { Pop: 'POP', Kvz: 'KVZ', Schacht: 'SCHACHT' } as const;

/**
 * The `Record` type demands an entry for each kind, so a new kind doesn't compile until its
 * creation is defined.
 */
const creatableKinds: Readonly<Record<ApplicationKind, ReturnType<typeof defineKind>>> = {
  Pop: defineKind(z.object(PopInput.shape), (project, change, input) => createPop(project, change, input).id),
  Schacht: defineKind(
    z.object({ ...placeInput.shape, note: text }),
    (project, change, input) => createSchacht(project, change, input).id,
  ),
  Kvz: defineKind(
    z.object({ ...placeInput.shape, description: text }),
    (project, change, { description, ...place }) =>
      createKvz(project, change, { ...place, note: description }).id,
  ),
  Muffe: defineKind(
    z.object({ ...MuffeInput.shape, schachtKey: reference, note: text }),
    (project, change, { designation, schachtKey, note: remark }, locate) => {
      const { id } = createMuffe(project, change, locate(schachtKey).id, designation);
      // Closures have no note field, so the note becomes a comment.
      if (remark) addComment(project, { kind: 'Muffe', id }, change, { text: remark });
      return id;
    },
  ),
  Evs: defineKind(
    z.object({ ...EvsInput.shape, popKey: reference }),
    (project, change, { popKey, ...evs }, locate) => createEvs(project, change, locate(popKey).id, evs).id,
  ),
  MicroductBundle: defineKind(
    z
      .object({ ...bundle, extraMarkings, locationKey: reference })
      .refine(({ locationKey: _, ...input }) => BundleInput.safeParse(input).success),
    (project, change, { locationKey, ...input }, locate) => {
      // An import names a single place, which becomes the only entry of `locations`.
      const { kind, id } = locate(locationKey);
      // Kinds besides Pop and Kvz count as manholes here without an error. `findFaults` reports
      // references of a kind that the field doesn't allow.
      const type = kind === 'Pop' || kind === 'Kvz' ? locationTypes[kind] : locationTypes.Schacht;
      return createBundle(project, change, { ...input, locations: [{ type, id }] }).id;
    },
  ),
  // The duct already exists as part of its bundle. Only the values that were read for it are saved.
  Microduct: defineKind(
    z.object({ bundleKey: reference, number: tube, color: ColorCode, note: text }),
    (project, _change, { bundleKey, number, color, note: remark }, locate) => {
      const owner = found(project.bundles.get(locate(bundleKey).id));
      // Ducts are found by their number within the bundle, not by their position in the list.
      const duct = found(owner.ducts.find((candidate) => candidate.number === number));
      // Passed on unchanged, since the import has no values for them.
      const { version, identifier } = duct;
      // Stored only if it differs from the duct's own colour. If the duct is red and the import
      // says blue, blue is stored; if it says red, null is. `listExisting` reads it back as
      // `recordedColor ?? color`.
      const recordedColor = color === duct.color ? null : color;
      // A duct without its own diameter takes that of the bundle.
      const diameter = duct.diameter ?? owner.diameter;
      changeDuct(owner, duct, { version, identifier, diameter, recordedColor, note: remark });
      return duct.id;
    },
  ),
  CableConnection: defineKind(
    z
      .object({
        ...{ cableDesignation, rezizCount, fibersPerTube, note: text },
        ...{ endAKey: reference, endBKey: reference },
        lineIdentifier: lineIdentifier.optional(),
        sourceDuctKey: reference.optional(),
        targetDuctKey: reference.optional(),
      })
      .refine(hasWholeTubes),
    (project, change, cable, locate) => {
      // The order matters: `a` belongs to the source duct and `b` to the target duct, and
      // `describeCable` reads the ends back in the same order.
      const [a, b] = [locatePoint(locate, cable.endAKey), locatePoint(locate, cable.endBKey)];
      const ductOf = (key: string | undefined) => (key === undefined ? null : locate(key).id);
      // Without a line identifier, the cable gets a new id in that place. One end at a Pop is
      // enough for the origin `POP`.
      return createCable(project, change, {
        ...{ a, b, construction: cable },
        lineIdentifier: cable.lineIdentifier ?? change.newId(),
        ductIds: [ductOf(cable.sourceDuctKey), ductOf(cable.targetDuctKey)],
        fields: {
          cableDesignation: cable.cableDesignation,
          cableNote: cable.note,
          origin: a.kind === 'Pop' || b.kind === 'Pop' ? 'POP' : 'DISTRIBUTION',
        },
      }).id;
    },
  ),
  CableContinuity: defineKind(
    z.object({ sourceCableKey: reference, targetCableKey: reference }),
    (project, _change, { sourceCableKey, targetCableKey }, locate) => {
      const cables = {
        sourceCableId: locate(sourceCableKey).id,
        targetCableId: locate(targetCableKey).id,
      };
      project.continuities.push(cables);
      // The stored pair has no id of its own, so the id is derived from both cables.
      return stableId(cables.sourceCableId, cables.targetCableId);
    },
  ),
  SpliceAssignment: defineKind(
    z.object({ sourceCableKey: reference, ownerKey: reference, sourceTube: tube }),
    () => null,
  ),
  SpliceReserve: defineKind(
    z.object({ sourceCableKey: reference, ownerKey: reference, sourceTube: tube }),
    () => null,
  ),
};

function locatePoint(locate: Locate, key: string) {
  const { kind, id } = locate(key);
  // Everything except Pop and Kvz becomes a Muffe, which narrows the type to the kinds of point
  // that a cable can end at.
  return { kind: kind === 'Pop' || kind === 'Kvz' ? kind : 'Muffe', id } as const;
}
