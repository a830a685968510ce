import { z } from 'zod';
import {
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseOptional,
  numberOrZero,
  partOrEmpty,
  stringOrEmpty,
} from './answerFields.ts';
import { PositionCode } from './enumerations.ts';
import { CassetteNumber, ImportPhysicalType } from './importModel.ts';

/*
 * The records that the engineering editors work on. Their ids never contain ":" or "|", which separate ids in
 * combined keys.
 */

/** Fields of an object with an address. */
const place = {
  id: stringOrEmpty,
  number: stringOrEmpty,
  address: stringOrEmpty,
  city: stringOrEmpty,
  note: stringOrEmpty,
};

export const EngineeringPop = z.object({
  ...place,
  physicalType: ImportPhysicalType.catch('POP'),
  /** Whether the server added the POP because the source names none. */
  isProvisional: flagOrFalse,
});
export type EngineeringPop = Readonly<z.infer<typeof EngineeringPop>>;

/** Type of the object at a cable's end: `POP`, `MFG`, `MUFFE` or `KVZ`, in upper or lower case. */
const endType = stringOrEmpty;

/** The value from the source, which may be a text instead of a number. */
const measure = looseNullable(z.number().or(z.string()));

export const EngineeringCable = z.object({
  id: stringOrEmpty,
  designation: stringOrEmpty,
  rezizCount: numberOrZero,
  tubeCount: numberOrZero,
  fromType: endType,
  toType: endType,
  fromId: stringOrEmpty,
  toId: stringOrEmpty,
  fromLabel: stringOrEmpty,
  toLabel: stringOrEmpty,
  hasMissingFrom: flagOrFalse,
  hasMissingTo: flagOrFalse,
  /** Number of EVS assignments that depend on the cable. */
  dependentEvsCount: numberOrZero,
  cableType: stringOrEmpty,
  /** German colour names. */
  cableColor: stringOrEmpty,
  microductColor: stringOrEmpty,
  microductCount: measure,
  microductDiameterMm: measure,
  /** The description of the duct, as written in the source. */
  microductRaw: stringOrEmpty,
  isConduitOnly: flagOrFalse,
  designLengthMeters: measure,
  note: stringOrEmpty,
  /** The route before its last change. */
  previousRouteLabel: looseOptional(z.string()),
  engineeringWarnings: listOrEmpty(stringOrEmpty),
  bdAssignments: listOrEmpty(
    z.object({
      bd: numberOrZero,
      hkBd: looseNullable(z.number()),
      targetKvzLabel: stringOrEmpty,
      reviewStatus: stringOrEmpty,
    }),
  ),
});
export type EngineeringCable = Readonly<z.infer<typeof EngineeringCable>>;

export const MuffeSpliceRow = z.object({
  /** Row number in the `SpliceMap` sheet. */
  row: numberOrZero,
  incomingCableId: stringOrEmpty,
  incomingHkBd: looseNullable(z.number()),
  outgoingCableId: stringOrEmpty,
  outgoingBd: looseNullable(z.number()),
  /** `SPLICE`, `TRANSIT` or `RESERVE`. */
  spliceType: stringOrEmpty,
  /** Any value other than `CONFIRMED` needs a review. */
  reviewStatus: stringOrEmpty,
});
export type MuffeSpliceRow = Readonly<z.infer<typeof MuffeSpliceRow>>;

export const UnallocatedTubeSet = z.object({
  cableId: stringOrEmpty,
  cableLabel: stringOrEmpty,
  /** The word shown before the tube numbers: HK-Bd or Bd. */
  tubePrefix: stringOrEmpty,
  rezizCount: numberOrZero,
  tubes: listOrEmpty(numberOrZero),
});
export type UnallocatedTubeSet = Readonly<z.infer<typeof UnallocatedTubeSet>>;

export const EngineeringMuffe = z.object({
  id: stringOrEmpty,
  label: stringOrEmpty,
  designation: stringOrEmpty,
  muffeType: stringOrEmpty,
  schachtAddress: stringOrEmpty,
  note: stringOrEmpty,
  /** The cables that begin or end at the closure. */
  connectedCableIds: listOrEmpty(stringOrEmpty),
  spliceRows: listOrEmpty(MuffeSpliceRow),
  unallocatedTubes: looseOptional(listOrEmpty(UnallocatedTubeSet)),
});
export type EngineeringMuffe = Readonly<z.infer<typeof EngineeringMuffe>>;

export const EngineeringKvz = z.object({ ...place, housingType: stringOrEmpty });
export type EngineeringKvz = Readonly<z.infer<typeof EngineeringKvz>>;

export const EngineeringSchacht = z.object(place);
export type EngineeringSchacht = Readonly<z.infer<typeof EngineeringSchacht>>;

export const EngineeringEvsSlot = z.object({
  cassetteNumber: CassetteNumber,
  positionCode: PositionCode,
  rezizStart: numberOrZero,
  rezizEnd: numberOrZero,
  occupied: flagOrFalse,
  occupiedByCableLabel: stringOrEmpty,
  occupiedByHkBd: looseNullable(z.number()),
  /** Number of assignments that claim the position. More than one is a conflict. */
  conflictCount: numberOrZero,
  unavailableReason: stringOrEmpty,
});
export type EngineeringEvsSlot = Readonly<z.infer<typeof EngineeringEvsSlot>>;

export const EngineeringEvsUnit = z.object({
  id: stringOrEmpty,
  evsNumber: numberOrZero,
  panelNumber: looseNullable(z.number()),
  freeSlots: numberOrZero,
  slots: listOrEmpty(EngineeringEvsSlot),
});
export type EngineeringEvsUnit = Readonly<z.infer<typeof EngineeringEvsUnit>>;

export const EvsDistributionRow = z.object({
  hkBd: numberOrZero,
  evsNumber: looseNullable(z.number()),
  cassetteNumber: looseNullable(z.number()),
  positionCode: looseNullable(PositionCode),
  /** Any value other than `RESERVE` means that the tube is active. */
  reserveStatus: stringOrEmpty,
  downstreamRoute: stringOrEmpty,
  /** `LOCAL_CASSETTE_FIBERS` means that the source numbers the fibres from 1 again in each cassette. */
  reasonCode: stringOrEmpty,
  conflictReason: stringOrEmpty,
});
export type EvsDistributionRow = Readonly<z.infer<typeof EvsDistributionRow>>;

/** The EVS positions onto which the tubes of a cable from the POP are spliced. */
export const EvsDistribution = z.object({
  cableId: stringOrEmpty,
  cableDesignation: stringOrEmpty,
  rezizCount: numberOrZero,
  tubeCount: numberOrZero,
  fromLabel: stringOrEmpty,
  toLabel: stringOrEmpty,
  originalEvsValue: stringOrEmpty,
  /** The minimum number of EVS that the cable needs. */
  neededEvsCount: numberOrZero,
  /** Whether the POP and the start of the cable are known. */
  isPopDefined: flagOrFalse,
  rows: listOrEmpty(EvsDistributionRow),
});
export type EvsDistribution = Readonly<z.infer<typeof EvsDistribution>>;

export const EngineeringReserve = z.object({
  id: stringOrEmpty,
  /** `EVSSpliceMap`. Any other value is treated as `SpliceMap`. */
  sheet: stringOrEmpty,
  row: numberOrZero,
  /** `UNASSIGNED` means that the reserve needs a decision. */
  scope: stringOrEmpty,
  objectLabel: stringOrEmpty,
  cableLabel: stringOrEmpty,
  cableId: stringOrEmpty,
  tubeNumber: looseNullable(z.number()),
  kvzLabel: stringOrEmpty,
  note: stringOrEmpty,
  reviewStatus: stringOrEmpty,
});
export type EngineeringReserve = Readonly<z.infer<typeof EngineeringReserve>>;

const EngineeringReserves = partOrEmpty({
  muffeLocal: listOrEmpty(EngineeringReserve),
  popReserves: listOrEmpty(EngineeringReserve),
  unassigned: listOrEmpty(EngineeringReserve),
  activeSpliceCount: numberOrZero,
});
export type EngineeringReserves = Readonly<z.infer<typeof EngineeringReserves>>;

export const EngineeringWorkspace = partOrEmpty({
  isUniversal: flagOrFalse,
  /** Whether the source names more than one POP, which a project can't have. */
  multiPopBlocked: flagOrFalse,
  pops: listOrEmpty(EngineeringPop),
  cables: listOrEmpty(EngineeringCable),
  muffes: listOrEmpty(EngineeringMuffe),
  kvzs: listOrEmpty(EngineeringKvz),
  schachts: listOrEmpty(EngineeringSchacht),
  evsUnits: listOrEmpty(EngineeringEvsUnit),
  /** One entry for each cable that begins at the POP. */
  evsByCable: listOrEmpty(EvsDistribution),
  reserves: EngineeringReserves,
});
export type EngineeringWorkspace = Readonly<z.infer<typeof EngineeringWorkspace>>;
