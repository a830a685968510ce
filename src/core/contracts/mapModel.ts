import { z } from 'zod';
import {
  anyCode,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseNullish,
  numberOrZero,
  stringOrEmpty,
} from './answerFields.ts';
import type { PopPhysicalType, ProjectStatus } from './enumerations.ts';
import { coordinatesExplanation, hasBothOrNoCoordinates, latitude, longitude, Version } from './fields.ts';

const common = {
  id: z.string(),
  /** The record that holds the coordinates. For a closure, this is its manhole. */
  coordTargetId: z.string(),
  label: stringOrEmpty,
  address: stringOrEmpty,
  latitude: looseNullable(z.number()),
  longitude: looseNullable(z.number()),
  status: stringOrEmpty,
  /** Version of the record that holds the coordinates. */
  version: Version,
  /** The three newest comments, newest first. */
  comments: listOrEmpty(
    z.object({
      id: z.string(),
      text: stringOrEmpty,
      createdAt: stringOrEmpty,
      authorName: stringOrEmpty,
    }),
  ),
};

const MapPop = z.object({
  ...common,
  kind: z.literal('Pop'),
  coordKind: z.literal('Pop'),
  designation: stringOrEmpty,
  physicalType: anyCode<PopPhysicalType>().catch('POP'),
  installationComplete: flagOrFalse,
});

const MapMuffe = z.object({
  ...common,
  kind: z.literal('Muffe'),
  coordKind: z.literal('Schacht'),
  designation: stringOrEmpty,
  schachtId: looseNullish(z.string()),
  schachtNumber: looseNullish(z.string()),
  schachtVersion: numberOrZero,
});

const MapKvz = z.object({
  ...common,
  kind: z.literal('Kvz'),
  coordKind: z.literal('Kvz'),
  number: stringOrEmpty,
  plannedCassettes: looseNullish(z.number()),
  installedCassettes: looseNullish(z.number()),
});

export const MapObject = z.discriminatedUnion('kind', [MapPop, MapMuffe, MapKvz]);
export type MapObject = z.infer<typeof MapObject>;

export const MapCounts = z.object({
  totalObjects: z.number(),
  geocodedObjects: z.number(),
  missingCoordinatesObjects: z.number(),
});
export type MapCounts = z.infer<typeof MapCounts>;

/** The objects of a project with their coordinates. */
export const MapModel = z.object({
  project: z.object({
    id: z.string(),
    name: stringOrEmpty,
    locality: stringOrEmpty,
    status: anyCode<ProjectStatus>().catch('ACTIVE'),
  }),
  counts: MapCounts,
  objects: z.array(MapObject),
});
export type MapModel = z.infer<typeof MapModel>;

/** The coordinates of an object, measured on site or typed by a user. Typed input can also clear them. */
export const CoordinatesInput = z
  .strictObject({
    latitude: latitude.nullable(),
    longitude: longitude.nullable(),
    source: z.enum(['GPS', 'MANUAL']),
    version: Version,
  })
  .refine(hasBothOrNoCoordinates, { params: coordinatesExplanation })
  .refine((place) => place.source === 'MANUAL' || place.latitude !== null);
export type CoordinatesInput = z.infer<typeof CoordinatesInput>;

/** The result of looking up coordinates by address. */
export const GeocodeResult = z.object({
  updated: numberOrZero,
  skipped: numberOrZero,
  failed: z
    .array(
      z.object({
        kind: stringOrEmpty,
        id: stringOrEmpty,
        label: stringOrEmpty,
        address: looseNullish(z.string()),
        reason: stringOrEmpty,
      }),
    )
    .default([]),
});
export type GeocodeResult = z.infer<typeof GeocodeResult>;

export const GeocodeInput = z.strictObject({ overwriteExisting: z.boolean() });
export type GeocodeInput = z.infer<typeof GeocodeInput>;
