import { z } from 'zod';
import { anyCode } from './answerFields.ts';
import type { ColorCode, ConstructionStatus, DrumStatus, PopPhysicalType } from './enumerations.ts';
import { uuid, Version } from './fields.ts';
import { HouseDrop } from './houseDrop.ts';
import { lazySchema } from './lazySchema.ts';
import { PhotoCaption, PhotoPolicy } from './photos.ts';
import { Project } from './projects.ts';
import { Schacht } from './schacht.ts';
import {
  overlayMarks,
  WorkActivity,
  WorkAssignment,
  WorkComment,
  WorkObject,
  WorkObjectKind,
  WorkProgress,
} from './work.ts';

/** A decimal number. The server may send it as text to keep it exact. */
const decimal = lazySchema(() => z.union([z.number(), z.string()]));

export const PackageChecklistEntry = lazySchema(() =>
  z.object({
    id: uuid.optional(),
    /** Only set for a closure's item. A cabinet's item has its code in `item`. */
    code: z.string().optional(),
    item: z
      .object({ id: uuid.optional(), code: z.string(), translationKey: z.string().optional() })
      .optional(),
    completed: z.boolean(),
    version: Version,
    /** The user who last changed the item. */
    updatedBy: z.object({ id: uuid }).nullish(),
    ...overlayMarks,
  }),
);
export type PackageChecklistEntry = z.infer<typeof PackageChecklistEntry>;

/** A direction of a closure. */
export const PackageDirection = lazySchema(() =>
  z.object({
    id: uuid,
    connectionId: uuid.nullish(),
    connection: z
      .object({ cableDesignation: z.string().nullish(), lineIdentifier: z.string().nullish() })
      .nullish(),
    prepared: z.boolean(),
    version: Version,
    ...overlayMarks,
  }),
);
export type PackageDirection = z.infer<typeof PackageDirection>;

/** The reserves and free positions of the approved splice plan. */
export const FieldPlan = lazySchema(() =>
  z.object({
    reserves: z.array(
      z.object({
        connectionId: uuid.nullish(),
        /** The tube's number. */
        number: z.number().nullish(),
        reserveStatus: z.string().nullish(),
        referenceEvsNumber: z.number().nullish(),
        note: z.string().nullish(),
      }),
    ),
    /** EVS positions of a POP that are confirmed to be free. */
    freePositions: z.array(z.object({ evs: z.number(), cassette: z.number(), side: z.string() })).optional(),
  }),
);
export type FieldPlan = z.infer<typeof FieldPlan>;

/** The details of an object. Which fields are present depends on its kind. */
export const SnapshotData = lazySchema(() =>
  z.object({
    status: anyCode<ConstructionStatus>().optional(),
    version: Version.optional(),
    address: z.string().nullish(),
    latitude: z.number().nullish(),
    longitude: z.number().nullish(),
    checklist: z.array(PackageChecklistEntry).optional(),
    issues: z.array(z.object({ id: uuid, code: z.string(), active: z.boolean() })).optional(),
    plannedCassettes: z.number().nullish(),
    installedCassettes: z.number().nullish(),
    /** Version of a cabinet's `installedCassettes`. */
    cassetteVersion: Version.optional(),
    /** Version of a closure's `installedCassettes`. */
    cassettesVersion: Version.optional(),
    cableLabelInstalled: z.boolean().optional(),
    labelVersion: Version.optional(),
    spliceReady: z.boolean().optional(),
    housingType: z.string().nullish(),
    physicalType: anyCode<PopPhysicalType>().optional(),
    installationCompleted: z.boolean().optional(),
    installationVersion: Version.optional(),
    designation: z.string().nullish(),
    schachtId: uuid.nullish(),
    schacht: Schacht.partial().nullish(),
    works: z.array(PackageDirection).optional(),
    connectionsConfirmed: z.boolean().optional(),
    isHouseDistribution: z.boolean().optional(),
    houseDropDocumentation: z.array(HouseDrop).optional(),
    /** Null if there is no approved plan. Missing if the package was stored before packages contained plans. */
    fieldPlan: FieldPlan.nullish(),
    ...overlayMarks,
  }),
);
export type SnapshotData = z.infer<typeof SnapshotData>;

export const ObjectSnapshot = lazySchema(() =>
  z.object({
    /** The object's id. */
    id: uuid,
    kind: WorkObjectKind.optional(),
    data: SnapshotData,
    /** If `issuedAt` or `expiresAt` is missing, the package's own value applies. */
    issuedAt: z.string().optional(),
    expiresAt: z.string().optional(),
  }),
);
export type ObjectSnapshot = z.infer<typeof ObjectSnapshot>;

export const PackageCableEnd = lazySchema(() =>
  z.object({
    id: uuid,
    side: z.string(),
    marker: decimal.nullish(),
    markerIssue: z.string().nullish(),
    physicalLabelInstalled: z.boolean().nullish(),
    version: Version,
    /** The direction whose version a change of the marker also increments. */
    affectedWork: z.object({ id: uuid, version: Version }).nullish(),
    ...overlayMarks,
  }),
);
export type PackageCableEnd = z.infer<typeof PackageCableEnd>;

export const PackageCable = lazySchema(() =>
  z.object({
    id: uuid,
    label: z.string().nullish(),
    kvzId: uuid.nullish(),
    muffeAId: uuid.nullish(),
    muffeBId: uuid.nullish(),
    popId: uuid.nullish(),
    /** The objects at end A and end B, in this order. */
    endpoints: z
      .array(z.object({ id: uuid, label: z.string().nullish(), address: z.string().nullish() }).nullable())
      .optional(),
    cableColor: anyCode<ColorCode>().nullish(),
    rezizCount: z.number().nullish(),
    cableDrumId: uuid.nullish(),
    calculatedLength: decimal.nullish(),
    /** The length according to markers that are still queued. Set on the device, never by the server. */
    previewLength: z.string().nullish(),
    tubes: z.array(z.object({ number: z.number() })).optional(),
    ends: z.array(PackageCableEnd),
    issuedAt: z.string().optional(),
    ...overlayMarks,
  }),
);
export type PackageCable = z.infer<typeof PackageCable>;

export const PackageDrum = lazySchema(() =>
  z.object({
    id: uuid,
    drumNumber: z.string(),
    rezizCount: z.number(),
    status: anyCode<DrumStatus>(),
    remainingMeters: z.number(),
  }),
);
export type PackageDrum = z.infer<typeof PackageDrum>;

/**
 * Unlike in `WorkObject`, malformed splices aren't skipped silently, so that screens can report how many are
 * missing.
 */
export const PackageObject = lazySchema(() =>
  WorkObject.extend({ assignments: z.array(WorkAssignment).optional() }),
);

/**
 * A project's work objects in detail. The server sends it as the list of remaining work and as part of an offline
 * package.
 */
export const WorkPackage = lazySchema(() =>
  z.object({
    user: z.object({ id: uuid, name: z.string().optional() }),
    project: Project.partial().extend({ id: uuid }),
    objects: z.array(PackageObject),
    snapshots: z.array(ObjectSnapshot),
    cables: z.array(PackageCable),
    issuedAt: z.string().optional(),
  }),
);
export type WorkPackage = z.infer<typeof WorkPackage>;

/** Everything that field work needs offline: a whole project, or some of its objects. */
export const OfflinePackage = lazySchema(() =>
  WorkPackage.extend({
    schemaVersion: z.literal(1),
    comments: z.array(WorkComment),
    activity: z.array(WorkActivity),
    progress: WorkProgress,
    cableDrums: z.array(PackageDrum).optional(),
    photoPolicy: PhotoPolicy.partial().extend({ caption: PhotoCaption.optional() }).nullish(),
    issuedAt: z.string(),
    expiresAt: z.string(),
    objectCount: z.number(),
    assignmentCount: z.number(),
    /** Size of the package as JSON. */
    bytes: z.number(),
  }),
);
export type OfflinePackage = z.infer<typeof OfflinePackage>;
