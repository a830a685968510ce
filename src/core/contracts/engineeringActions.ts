import { z } from 'zod';
import { listOrEmpty, looseNullable, numberOrZero, stringOrEmpty } from './answerFields.ts';
import { PositionCode } from './enumerations.ts';
import { lineText, text } from './fields.ts';
import { CassetteNumber, ImportPhysicalType } from './importModel.ts';
import { EditedState, ImportPopSpliceStatus } from './importWorkbook.ts';

/* Actions by which the engineering review changes an import. */

const id = z.string();
const tube = z.int().min(1);
const line = lineText(0, 1000);
const note = text(0, 4000);
/** A number from the record, or the text that the user typed. */
const measure = z.union([z.number(), z.string()]);
const overwrite = { confirmOverwrite: z.boolean() };

export const ImportEndpointType = z.enum(['PoP', 'Muffe', 'KVz']);
export type ImportEndpointType = z.infer<typeof ImportEndpointType>;

export const RouteType = z.enum(['LOOP', 'DIRECT', 'TRUNK', 'TRANSIT', 'BRANCH']);
export type RouteType = z.infer<typeof RouteType>;

/** Stands for the id of the object that the action creates. */
export const NEW_ENDPOINT = 'NEW';

export const EvsAssignment = z.strictObject({
  hkBd: tube,
  evsNumber: z.int().min(1),
  cassetteNumber: CassetteNumber,
  positionCode: PositionCode,
  reserveStatus: ImportPopSpliceStatus,
});
export type EvsAssignment = z.infer<typeof EvsAssignment>;

/**
 * How the server suggests distributing a cable's tubes over EVS positions. Nothing is stored, and the user fills in
 * what is null.
 */
export const EvsSuggestion = z.object({
  assignments: listOrEmpty(
    z.object({
      hkBd: numberOrZero,
      evsNumber: looseNullable(z.number()),
      cassetteNumber: looseNullable(CassetteNumber),
      positionCode: looseNullable(PositionCode),
      reserveStatus: looseNullable(ImportPopSpliceStatus),
    }),
  ),
  note: stringOrEmpty,
});
export type EvsSuggestion = Readonly<z.infer<typeof EvsSuggestion>>;

const spliceEnds = { outgoingCableId: id, outgoingBd: tube.nullable() };

export const SpliceUpdate = z.discriminatedUnion('operation', [
  z.strictObject({
    operation: z.literal('EDIT'),
    row: z.int(),
    incomingCableId: id,
    incomingHkBd: tube.nullable(),
    ...spliceEnds,
    spliceType: z.enum(['SPLICE', 'TRANSIT']),
  }),
  z.strictObject({ operation: z.literal('SET_RESERVE'), row: z.int(), ...spliceEnds }),
]);
export type SpliceUpdate = z.infer<typeof SpliceUpdate>;

export const ReserveSheet = z.enum(['SpliceMap', 'EVSSpliceMap']);
export type ReserveSheet = z.infer<typeof ReserveSheet>;
const reserveRow = { sheet: ReserveSheet, row: z.int() };

const kind = <Kind extends string>(name: Kind) => ({ kind: z.literal(name) });

export const EngineeringAction = z.union([
  z.strictObject({ ...kind('CONFIRM_REVIEW_GROUP'), groupId: id }),
  z.strictObject({ ...kind('DEFER_GROUP'), groupId: id, objectLabel: z.string(), reason: text(3, 4000) }),
  z.strictObject({ ...kind('ADD_EVS'), evsNumber: z.int().min(1), panelNumber: z.number().optional() }),
  z.strictObject({ ...kind('EXCLUDE_HOUSE_DROPS'), ...overwrite, muffeId: id }),
  z.strictObject({
    ...kind('FIX_CABLE_CAPACITY_OR_RENUMBER'),
    ...overwrite,
    cableId: id,
    mode: z.literal('RENUMBER_TUBES'),
  }),
  z.strictObject({
    ...kind('FIX_CABLE_CAPACITY_OR_RENUMBER'),
    ...overwrite,
    cableId: id,
    mode: z.literal('INCREASE_REZIZ_COUNT'),
    newRezizCount: z.number(),
  }),
  z.strictObject({
    ...kind('DEFINE_POP'),
    ...overwrite,
    popNumber: line,
    physicalType: ImportPhysicalType,
    address: line,
    city: line,
    note,
    /** The cables that begin at the POP. */
    linkCableIds: z.array(id),
  }),
  z.strictObject({
    ...kind('UPDATE_CABLE_TOPOLOGY'),
    ...overwrite,
    cableId: id,
    fromType: ImportEndpointType,
    toType: ImportEndpointType,
    fromId: id,
    toId: id,
    connectionType: RouteType,
    confirmConnection: z.literal(true),
    microductCount: measure,
    microductDiameterMm: measure,
    designLengthMeters: measure,
    /** German colour names. An empty text means no colour. */
    microductColor: z.string(),
    cableColor: z.string(),
    note,
    createEndpoint: z
      .strictObject({
        side: z.enum(['FROM', 'TO']),
        kind: ImportEndpointType,
        number: line,
        address: line,
        city: line,
        schachtId: id.optional(),
      })
      .optional(),
  }),
  z.strictObject({
    ...kind('ASSIGN_EVS_BULK'),
    ...overwrite,
    cableId: id,
    assignments: z.array(EvsAssignment).min(1),
  }),
  z.strictObject({ ...kind('NORMALIZE_EVS_LOCAL_FIBERS'), ...overwrite, cableId: id }),
  z.strictObject({
    ...kind('UPDATE_MUFFE_SPLICES'),
    ...overwrite,
    muffeId: id,
    updates: z.array(SpliceUpdate).min(1),
  }),
  z.strictObject({
    ...kind('ALLOCATE_MUFFE_TUBES'),
    ...overwrite,
    muffeId: id,
    cableId: id,
    tubes: z.array(tube).min(1),
    mode: z.literal('LOCAL_RESERVE_NO_EVS'),
  }),
  z.strictObject({
    ...kind('ALLOCATE_MUFFE_TUBES'),
    ...overwrite,
    muffeId: id,
    cableId: id,
    tubes: z.array(tube).min(1),
    mode: z.literal('SPLICE'),
    splices: z
      .array(
        z.strictObject({
          sourceTube: tube,
          targetCableId: id,
          targetTube: tube,
          spliceType: z.enum(['SPLICE', 'TRANSIT']),
        }),
      )
      .min(1),
  }),
  z.strictObject({
    ...kind('CONFIRM_RESERVES_BULK'),
    ...overwrite,
    rows: z.array(z.strictObject(reserveRow)).min(1),
  }),
  z.strictObject({
    ...kind('UPDATE_RESERVE_STATUS'),
    ...overwrite,
    ...reserveRow,
    targetMode: z.literal('CONFIRM_RESERVE'),
  }),
  /** The reserve is spliced either onto another tube at its closure, or onto an EVS position (the next variant). */
  z.strictObject({
    ...kind('UPDATE_RESERVE_STATUS'),
    ...overwrite,
    ...reserveRow,
    targetMode: z.literal('CONVERT_TO_ACTIVE'),
    incomingCableId: id,
    incomingHkBd: z.int(),
    outgoingCableId: id,
    outgoingBd: z.int(),
  }),
  z.strictObject({
    ...kind('UPDATE_RESERVE_STATUS'),
    ...overwrite,
    ...reserveRow,
    targetMode: z.literal('CONVERT_TO_ACTIVE'),
    evsNumber: z.int(),
    cassetteNumber: CassetteNumber,
    positionCode: PositionCode,
  }),
  z.strictObject({
    ...kind('UPDATE_OBJECT_METADATA'),
    ...overwrite,
    objectKind: z.enum(['POP', 'SCHACHT', 'MUFFE', 'KVZ', 'CABLE']),
    objectId: id,
    number: line.optional(),
    address: line.optional(),
    city: line.optional(),
    type: line.optional(),
    note,
  }),
]);
export type EngineeringAction = z.infer<typeof EngineeringAction>;
export type ActionKind = EngineeringAction['kind'];
export type ActionOf<Kind extends ActionKind> = Extract<EngineeringAction, { kind: Kind }>;

type WithoutOverwrite<Action> = Action extends unknown ? Omit<Action, 'confirmOverwrite'> : never;
/**
 * An action as the editors build it. `confirmOverwrite` is added later, from a checkbox beside the action's impact.
 */
export type EngineeringDraft = WithoutOverwrite<EngineeringAction>;

export const EngineeringInput = EditedState.extend({
  /** Whether the server only reports what the action would change. */
  dryRun: z.boolean(),
  groupId: z.string().optional(),
  action: EngineeringAction,
});
export type EngineeringInput = z.infer<typeof EngineeringInput>;

export const SuggestionInput = z.strictObject({ cableId: id });
export type SuggestionInput = z.infer<typeof SuggestionInput>;
