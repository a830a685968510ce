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

/** Fields that are saved together share a version, in this and all following records. */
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

/** The fields of a manhole or cabinet that are saved together; `version` belongs to them. */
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
  /** Directions of cables that no longer end here. They keep what crews recorded. */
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
  /** Set by hand. Only counts while no approved splice plan contains the cable. */
  legacySpliced: boolean;
  cableLabelInstalled: boolean;
  cableLength: number | null;
  mikrorohrverband: string | null;
  bd: string | null;
  technicalNotes: string | null;
}

export interface FormerDirectionRecord extends DirectionRecord {
  /** The other end of the cable. */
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
  /** Null until somebody has checked on site which positions are taken. */
  occupancyConfirmedAt: string | null;
  readonly cassettes: readonly CassetteRecord[];
}

export interface CassetteRecord {
  readonly id: string;
  readonly number: number;
  readonly positions: readonly { readonly id: string; readonly code: PositionCode }[];
}

/** A connection and its cable are one record. `rezizCount` is null until the cable's construction is known. */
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
  /** Which tubes the cabinet at the cable's end uses. Null until that is planned. */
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
  /** Given by the standard. From the thirteenth duct on, as marked. */
  readonly color: ColorCode;
  /** The colour found on the duct itself, if it differs from `color`. */
  recordedColor: ColorCode | null;
  identifier: string | null;
  /** Null if it is the same as the bundle's. */
  diameter: number | null;
  note: string | null;
  version: number;
}
