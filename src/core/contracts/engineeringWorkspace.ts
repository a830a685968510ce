import type { PositionCode } from './enumerations.ts';
import type { CassetteNumber, ImportPhysicalType } from './importModel.ts';

/** The records that the engineering editors work on. Their ids hold neither ":" nor "|". */
export interface EngineeringWorkspace {
  readonly isUniversal: boolean;
  /** The source names more than one POP. */
  readonly multiPopBlocked: boolean;
  readonly pops: readonly EngineeringPop[];
  readonly cables: readonly EngineeringCable[];
  readonly muffes: readonly EngineeringMuffe[];
  readonly kvzs: readonly EngineeringKvz[];
  readonly schachts: readonly EngineeringSchacht[];
  readonly evsUnits: readonly EngineeringEvsUnit[];
  /** One for each cable that begins at the POP. */
  readonly evsByCable: readonly EvsDistribution[];
  readonly reserves: EngineeringReserves;
}

export interface EngineeringPop {
  readonly id: string;
  readonly number: string;
  readonly physicalType: ImportPhysicalType;
  readonly address: string;
  readonly city: string;
  readonly note: string;
  /** The service put it in, since the source names none. */
  readonly isProvisional: boolean;
}

/** The type of the object at a cable's end: `POP`, `MFG`, `MUFFE`, `KVZ`, in whatever case. */
type EndType = string;

export interface EngineeringCable {
  readonly id: string;
  readonly designation: string;
  readonly rezizCount: number;
  readonly tubeCount: number;
  readonly fromType: EndType;
  readonly toType: EndType;
  readonly fromId: string;
  readonly toId: string;
  readonly fromLabel: string;
  readonly toLabel: string;
  readonly hasMissingFrom: boolean;
  readonly hasMissingTo: boolean;
  /** EVS positions that hang on it. */
  readonly dependentEvsCount: number;
  readonly cableType: string;
  /** Colours go by their German names. */
  readonly cableColor: string;
  readonly microductColor: string;
  readonly microductCount: number | null;
  readonly microductDiameterMm: number | null;
  /** As the source writes the duct. */
  readonly microductRaw: string;
  readonly isConduitOnly: boolean;
  readonly designLengthMeters: number | null;
  readonly note: string;
  /** Before the last change of the route. */
  readonly previousRouteLabel?: string;
  readonly engineeringWarnings: readonly string[];
  readonly bdAssignments: readonly {
    readonly bd: number;
    readonly hkBd: number | null;
    readonly targetKvzLabel: string;
    readonly reviewStatus: string;
  }[];
}

export interface EngineeringMuffe {
  readonly id: string;
  readonly label: string;
  readonly designation: string;
  readonly muffeType: string;
  readonly schachtAddress: string;
  readonly note: string;
  /** The cables that begin or end at it. */
  readonly connectedCableIds: readonly string[];
  readonly spliceRows: readonly MuffeSpliceRow[];
  readonly unallocatedTubes?: readonly UnallocatedTubeSet[];
}

export interface MuffeSpliceRow {
  /** In the sheet of splices. */
  readonly row: number;
  readonly incomingCableId: string;
  readonly incomingHkBd: number | null;
  readonly outgoingCableId: string;
  readonly outgoingBd: number | null;
  /** `SPLICE`, `TRANSIT` or `RESERVE`. */
  readonly spliceType: string;
  /** Anything but `CONFIRMED` waits for a review. */
  readonly reviewStatus: string;
}

export interface UnallocatedTubeSet {
  readonly cableId: string;
  readonly cableLabel: string;
  /** The word before its tubes' numbers. */
  readonly tubePrefix: string;
  readonly rezizCount: number;
  readonly tubes: readonly number[];
}

export interface EngineeringKvz {
  readonly id: string;
  readonly number: string;
  readonly address: string;
  readonly city: string;
  readonly housingType: string;
  readonly note: string;
}

export interface EngineeringSchacht {
  readonly id: string;
  readonly number: string;
  readonly address: string;
  readonly city: string;
  readonly note: string;
}

export interface EngineeringEvsUnit {
  readonly id: string;
  readonly evsNumber: number;
  readonly panelNumber: number | null;
  readonly freeSlots: number;
  readonly slots: readonly EngineeringEvsSlot[];
}

export interface EngineeringEvsSlot {
  readonly cassetteNumber: CassetteNumber;
  readonly positionCode: PositionCode;
  readonly rezizStart: number;
  readonly rezizEnd: number;
  readonly occupied: boolean;
  readonly occupiedByCableLabel: string;
  readonly occupiedByHkBd: number | null;
  /** How many assignments claim it. */
  readonly conflictCount: number;
  readonly unavailableReason: string;
}

/** Where the tubes of a cable from the POP are spliced. */
export interface EvsDistribution {
  readonly cableId: string;
  readonly cableDesignation: string;
  readonly rezizCount: number;
  readonly tubeCount: number;
  readonly fromLabel: string;
  readonly toLabel: string;
  readonly originalEvsValue: string;
  /** The least number of units that it needs. */
  readonly neededEvsCount: number;
  /** The POP and the cable's start are known. */
  readonly isPopDefined: boolean;
  readonly rows: readonly EvsDistributionRow[];
}

export interface EvsDistributionRow {
  readonly hkBd: number;
  readonly evsNumber: number | null;
  readonly cassetteNumber: number | null;
  readonly positionCode: PositionCode | null;
  /** Anything but `RESERVE` means active. */
  readonly reserveStatus: string;
  readonly downstreamRoute: string;
  /** `LOCAL_CASSETTE_FIBERS`: its fibres are counted anew in each cassette. */
  readonly reasonCode: string;
  readonly conflictReason: string;
}

export interface EngineeringReserves {
  readonly muffeLocal: readonly EngineeringReserve[];
  readonly popReserves: readonly EngineeringReserve[];
  readonly unassigned: readonly EngineeringReserve[];
  readonly activeSpliceCount: number;
}

export interface EngineeringReserve {
  readonly id: string;
  /** `EVSSpliceMap`; anything else counts as `SpliceMap`. */
  readonly sheet: string;
  readonly row: number;
  /** `UNASSIGNED` still needs a decision. */
  readonly scope: string;
  readonly objectLabel: string;
  readonly cableLabel: string;
  readonly cableId: string;
  readonly tubeNumber: number | null;
  readonly kvzLabel: string;
  readonly note: string;
  readonly reviewStatus: string;
}
