import type {
  CableOrigin,
  CableSide,
  ColorCode,
  KvzChecklistCode,
  LocationType,
  MuffeChecklistCode,
  PopPhysicalType,
  PositionCode,
} from '../../src/core/contracts/enumerations.ts';
import type { WorkObjectKind } from '../../src/core/contracts/work.ts';

/** Each group of fields that is written on its own has a version of its own, here and below. */
export interface WorkObjectRecord {
  readonly id: string;
  readonly createdAt: string;
  updatedAt: string;
  assigneeId: string | null;
  assignmentVersion: number;
}

export interface ChecklistItemRecord<Code> {
  readonly id: string;
  readonly code: Code;
  completed: boolean;
  completedAt: string | null;
  updatedAt: string;
  updatedById: string | null;
  version: number;
}

/** What a place in the street is known by; `version` belongs to these fields. */
interface PlaceRecord {
  number: string;
  address: string;
  latitude: number | null;
  longitude: number | null;
  note: string | null;
  version: number;
}

export interface KvzRecord extends WorkObjectRecord, PlaceRecord {
  plannedCassettes: number;
  installedCassettes: number;
  cassetteVersion: number;
  cableLength: number | null;
  lengthVersion: number;
  cableLabelInstalled: boolean;
  labelVersion: number;
  readonly checklist: readonly ChecklistItemRecord<KvzChecklistCode>[];
}

export interface SchachtRecord extends PlaceRecord {
  readonly id: string;
  readonly createdAt: string;
  updatedAt: string;
}

export interface MuffeRecord extends WorkObjectRecord {
  schachtId: string;
  designation: string;
  version: number;
  readonly checklist: readonly ChecklistItemRecord<MuffeChecklistCode>[];
  installedCassettes: 6 | 12 | null;
  cassettesVersion: number;
  connectionsConfirmed: boolean;
  confirmationVersion: number;
  confirmedAt: string | null;
  confirmedById: string | null;
  /** One direction for each cable that ends here. */
  works: DirectionRecord[];
  /** Of cables that no longer end here. What was recorded for them stays. */
  readonly formerWorks: FormerDirectionRecord[];
  readonly isHouseDistribution: boolean;
  readonly houseDrops: readonly HouseDropRecord[];
}

export interface DirectionRecord {
  readonly id: string;
  readonly cableId: string;
  readonly createdAt: string;
  updatedAt: string;
  updatedById: string | null;
  version: number;
  prepared: boolean;
  /** The flag set by hand, which counts only while no splice plan is in force. */
  legacySpliced: boolean;
  cableLabelInstalled: boolean;
  cableLength: number | null;
  mikrorohrverband: string | null;
  bd: string | null;
  technicalNotes: string | null;
}

export interface FormerDirectionRecord extends DirectionRecord {
  /** Where the cable led. */
  readonly target: CableEndRecord['point'];
}

export interface HouseDropRecord {
  readonly id: string;
  readonly sourceCable: string;
  readonly sourceTube: number;
  readonly fibers: number;
  readonly targetLabel: string;
  readonly note: string | null;
}

export interface PopRecord extends WorkObjectRecord {
  designation: string;
  physicalType: PopPhysicalType;
  address: string | null;
  note: string | null;
  latitude: number | null;
  longitude: number | null;
  version: number;
  installationCompleted: boolean;
  installationVersion: number;
}

export interface EvsRecord {
  readonly id: string;
  readonly popId: string;
  number: number;
  note: string | null;
  version: number;
  /** Unknown until somebody has looked which positions are taken. */
  occupancyConfirmedAt: string | null;
  readonly cassettes: readonly CassetteRecord[];
}

export interface CassetteRecord {
  readonly id: string;
  readonly number: number;
  readonly positions: readonly { readonly id: string; readonly code: PositionCode }[];
}

/** A connection and its cable are one record. Its construction is unknown while `rezizCount` is null. */
export interface CableRecord {
  readonly id: string;
  readonly createdAt: string;
  updatedAt: string;
  version: number;
  lineIdentifier: string;
  legacyLabel: boolean;
  rezizCount: number | null;
  fibersPerTube: number | null;
  origin: CableOrigin;
  cableColor: ColorCode | null;
  cableDesignation: string | null;
  cableNote: string | null;
  cableDrumId: string | null;
  ends: [CableEndRecord, CableEndRecord];
  tubeIds: string[];
  /** Which tubes the cabinet at its end uses; null until somebody has planned it. */
  kvzPlan: { activeGroups: number[]; version: number } | null;
}

export interface CableEndRecord {
  readonly id: string;
  readonly side: CableSide;
  point: { readonly kind: WorkObjectKind; readonly id: string };
  updatedAt: string;
  version: number;
  marker: number | null;
  markerIssue: string | null;
  physicalLabelInstalled: boolean;
  microductId: string | null;
}

export interface TubeRecord {
  readonly id: string;
  readonly cableId: string;
  readonly number: number;
  readonly rezizCount: number;
  designation: string | null;
}

export interface BundleRecord {
  readonly id: string;
  readonly createdAt: string;
  updatedAt: string;
  version: number;
  designation: string;
  diameter: number;
  note: string | null;
  locations: { readonly id: string; readonly type: LocationType; readonly objectId: string }[];
  ducts: DuctRecord[];
}

export interface DuctRecord {
  readonly id: string;
  readonly number: number;
  /** By the standard or, beyond the twelfth duct, as marked. */
  readonly color: ColorCode;
  /** Found on the duct itself, where that differs. */
  recordedColor: ColorCode | null;
  identifier: string | null;
  /** None where it is that of the bundle. */
  diameter: number | null;
  note: string | null;
  version: number;
}
