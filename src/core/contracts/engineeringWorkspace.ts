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

/** The records that the engineering editors work on. Their ids hold neither ":" nor "|". */

/** What stands at an address. */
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
  /** The service put it in, since the source names none. */
  isProvisional: flagOrFalse,
});
export type EngineeringPop = Readonly<z.infer<typeof EngineeringPop>>;

/** The type of the object at a cable's end: `POP`, `MFG`, `MUFFE`, `KVZ`, in whatever case. */
const endType = stringOrEmpty;

/** As the source has it, which may be in words. */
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
  /** EVS positions that hang on it. */
  dependentEvsCount: numberOrZero,
  cableType: stringOrEmpty,
  /** Colours go by their German names. */
  cableColor: stringOrEmpty,
  microductColor: stringOrEmpty,
  microductCount: measure,
  microductDiameterMm: measure,
  /** As the source writes the duct. */
  microductRaw: stringOrEmpty,
  isConduitOnly: flagOrFalse,
  designLengthMeters: measure,
  note: stringOrEmpty,
  /** Before the last change of the route. */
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
  /** In the sheet of splices. */
  row: numberOrZero,
  incomingCableId: stringOrEmpty,
  incomingHkBd: looseNullable(z.number()),
  outgoingCableId: stringOrEmpty,
  outgoingBd: looseNullable(z.number()),
  /** `SPLICE`, `TRANSIT` or `RESERVE`. */
  spliceType: stringOrEmpty,
  /** Anything but `CONFIRMED` waits for a review. */
  reviewStatus: stringOrEmpty,
});
export type MuffeSpliceRow = Readonly<z.infer<typeof MuffeSpliceRow>>;

export const UnallocatedTubeSet = z.object({
  cableId: stringOrEmpty,
  cableLabel: stringOrEmpty,
  /** The word before its tubes' numbers. */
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
  /** The cables that begin or end at it. */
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
  /** How many assignments claim it. */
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
  /** Anything but `RESERVE` means active. */
  reserveStatus: stringOrEmpty,
  downstreamRoute: stringOrEmpty,
  /** `LOCAL_CASSETTE_FIBERS`: its fibres are counted anew in each cassette. */
  reasonCode: stringOrEmpty,
  conflictReason: stringOrEmpty,
});
export type EvsDistributionRow = Readonly<z.infer<typeof EvsDistributionRow>>;

/** Where the tubes of a cable from the POP are spliced. */
export const EvsDistribution = z.object({
  cableId: stringOrEmpty,
  cableDesignation: stringOrEmpty,
  rezizCount: numberOrZero,
  tubeCount: numberOrZero,
  fromLabel: stringOrEmpty,
  toLabel: stringOrEmpty,
  originalEvsValue: stringOrEmpty,
  /** The least number of units that it needs. */
  neededEvsCount: numberOrZero,
  /** The POP and the cable's start are known. */
  isPopDefined: flagOrFalse,
  rows: listOrEmpty(EvsDistributionRow),
});
export type EvsDistribution = Readonly<z.infer<typeof EvsDistribution>>;

export const EngineeringReserve = z.object({
  id: stringOrEmpty,
  /** `EVSSpliceMap`; anything else counts as `SpliceMap`. */
  sheet: stringOrEmpty,
  row: numberOrZero,
  /** `UNASSIGNED` still needs a decision. */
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
  /** The source names more than one POP. */
  multiPopBlocked: flagOrFalse,
  pops: listOrEmpty(EngineeringPop),
  cables: listOrEmpty(EngineeringCable),
  muffes: listOrEmpty(EngineeringMuffe),
  kvzs: listOrEmpty(EngineeringKvz),
  schachts: listOrEmpty(EngineeringSchacht),
  evsUnits: listOrEmpty(EngineeringEvsUnit),
  /** One for each cable that begins at the POP. */
  evsByCable: listOrEmpty(EvsDistribution),
  reserves: EngineeringReserves,
});
export type EngineeringWorkspace = Readonly<z.infer<typeof EngineeringWorkspace>>;
