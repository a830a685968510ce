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
import { hasBothOrNoCoordinates, latitude, longitude, Version } from './fields.ts';

const common = {
  id: z.string(),
  /** The record whose coordinates are shown and written: those of a closure are its manhole's. */
  coordTargetId: z.string(),
  label: stringOrEmpty,
  address: stringOrEmpty,
  latitude: looseNullable(z.number()),
  longitude: looseNullable(z.number()),
  status: stringOrEmpty,
  /** Of the record that holds the coordinates. */
  version: Version,
  /** The newest three, newest first. */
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

/** A project's objects with their places. */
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

/** Where an object stands: measured on the spot, or typed in, which can also take the place away. */
export const CoordinatesInput = z
  .strictObject({
    latitude: latitude.nullable(),
    longitude: longitude.nullable(),
    source: z.enum(['GPS', 'MANUAL']),
    version: Version,
  })
  .refine(hasBothOrNoCoordinates)
  .refine((place) => place.source === 'MANUAL' || place.latitude !== null);
export type CoordinatesInput = z.infer<typeof CoordinatesInput>;

/** What became of the addresses that were looked up. */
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
