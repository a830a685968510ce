import type { ColorCode, PositionCode } from './enumerations.ts';
import type {
  CassetteNumber,
  ImportCable,
  ImportEvsUnit,
  ImportKvz,
  ImportMuffe,
  ImportMuffeAssignment,
  ImportMuffePlan,
  ImportPop,
  ImportPopAssignment,
  ImportPopPlan,
  ImportRegion,
  ImportReserve,
  RezizRangeInCassette,
} from './importModel.ts';

/** The import's project as its screens show it: the records with what the service computes for their display. */
export interface PreviewModel {
  readonly project: { readonly name: string; readonly locality: string };
  readonly pops: readonly PreviewPop[];
  readonly kvzs: readonly PreviewKvz[];
  readonly muffes: readonly PreviewMuffe[];
  readonly evsUnits: readonly PreviewEvsUnit[];
  readonly cables: readonly PreviewCable[];
  readonly muffePlans: readonly PreviewMuffePlan[];
  readonly popPlans: readonly PreviewPopPlan[];
}

/** Where a record stands in the source PDF; absent or null when the source is a workbook. */
export interface PageSource {
  readonly sourcePage?: number | null;
  readonly sourceRegion?: ImportRegion | null;
}

export type PreviewPop = Readonly<
  Pick<ImportPop, 'key' | 'designation' | 'physicalType' | 'address' | 'recognitionStatus'>
>;

export interface PreviewKvz
  extends PageSource,
    Readonly<
      Pick<
        ImportKvz,
        'key' | 'number' | 'address' | 'plannedCassettes' | 'incomingCableKey' | 'isDirectFromPop'
      >
    > {
  readonly incomingCableDesignation: string;
  readonly incomingCableColor: ColorCode | null;
  readonly incomingDuctSpec: string | null;
}

export interface PreviewMuffe
  extends Readonly<Pick<ImportMuffe, 'key' | 'schachtNumber' | 'designation' | 'role'>> {
  readonly schachtAddress: string;
  readonly cableDesignations: readonly string[];
}

export interface PreviewEvsUnit
  extends Readonly<Pick<ImportEvsUnit, 'key' | 'popKey' | 'number' | 'cableHints'>> {
  readonly popDesignation: string;
  readonly occupiedCount: number;
  readonly freeCount: number;
  readonly totalPositions: number;
  readonly slots: readonly PreviewSlot[];
}

export interface PreviewSlot {
  readonly cassetteNumber: CassetteNumber;
  readonly positionCode: PositionCode;
  readonly rezizRangeInCassette: RezizRangeInCassette;
  readonly occupied: boolean;
  /** These describe an occupied one. */
  readonly cableDesignation?: string;
  readonly tubeNumber?: number;
  readonly isReserveDownstream?: boolean;
  readonly downstreamLabel?: string | null;
}

export interface PreviewCable
  extends PageSource,
    Readonly<
      Pick<
        ImportCable,
        | 'key'
        | 'cableDesignation'
        | 'connectionType'
        | 'endA'
        | 'endB'
        | 'rezizCount'
        | 'tubeCount'
        | 'cableColor'
        | 'designLengthMeters'
      >
    > {
  readonly endALabel: string;
  readonly endBLabel: string;
  readonly ductSpecRaw: string | null;
  readonly isConduitOnly: boolean;
}

export interface PreviewMuffePlan
  extends Readonly<Pick<ImportMuffePlan, 'muffeKey' | 'schachtNumber' | 'muffeDesignation' | 'role'>> {
  readonly schachtAddress: string;
  readonly cables: readonly PreviewPlanCable[];
  readonly assignments: readonly PreviewMuffeAssignment[];
  readonly reserves: readonly PreviewReserve[];
}

export interface PreviewPlanCable {
  readonly cableKey: string;
  readonly role: 'INCOMING' | 'OUTGOING';
  readonly cableDesignation: string;
  readonly cableColor: ColorCode | null;
  readonly ductSpecRaw: string | null;
  readonly rezizCount: number;
  readonly endBLabel: string;
}

export interface PreviewMuffeAssignment
  extends PageSource,
    Readonly<
      Pick<
        ImportMuffeAssignment,
        | 'key'
        | 'targetKind'
        | 'sourceTube'
        | 'targetCableKey'
        | 'targetTube'
        | 'targetLabel'
        | 'houseDropDescription'
        | 'isTransit'
      >
    > {
  readonly sourceCableDesignation: string;
  readonly sourceCableColor: ColorCode | null;
  readonly targetCableDesignation: string | null;
  readonly targetCableColor: ColorCode | null;
}

export interface PreviewReserve
  extends Readonly<Pick<ImportReserve, 'key' | 'tube' | 'reserveStatus' | 'referenceEvsNumber' | 'note'>> {
  readonly cableDesignation: string;
  readonly cableColor: ColorCode | null;
}

export interface PreviewPopPlan extends Readonly<Pick<ImportPopPlan, 'popKey'>> {
  readonly popDesignation: string;
  readonly popAddress: string;
  readonly assignments: readonly PreviewPopAssignment[];
  readonly reserves: readonly PreviewReserve[];
}

export interface PreviewPopAssignment
  extends Readonly<
    Pick<
      ImportPopAssignment,
      | 'key'
      | 'sourceCableKey'
      | 'sourceTube'
      | 'evsNumber'
      | 'cassetteNumber'
      | 'positionCode'
      | 'isReserveDownstream'
      | 'downstreamLabel'
    >
  > {
  readonly sourceCableDesignation: string;
  readonly sourceCableColor: ColorCode | null;
}
