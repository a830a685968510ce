/*
 * Edits bundles of ducts: their fields, the number of ducts and the places they pass. Each change
 * first compares the bundle's version with the one the caller saw, and the checks come before the
 * writes. Ducts and locations live inside the bundle record, so the bundle's version covers adding
 * or removing them.
 */
import { z } from 'zod';
import {
  type BundleCorrectionInput,
  type BundleExtensionInput,
  type BundleUpdateInput,
  ExtraMarkingInput,
} from '../../src/core/contracts/bundles.ts';
import type { Change } from '../Change.ts';
import { foreseeEnds } from '../plans/networkFor.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { findPlace, placeIdOf } from '../records/findPlace.ts';
import type { BundleRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { createDucts } from './createBundle.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

export function changeBundle(
  bundle: BundleRecord,
  change: Change,
  { version, ...fields }: BundleUpdateInput,
): void {
  bundle.version = nextVersion(bundle.version, version);
  writeFields(bundle, change, fields);
}

/** Ducts can only be added to a bundle, since a cable might lie in a removed one. */
export function correctBundle(
  bundle: BundleRecord,
  change: Change,
  { version, ductCount, diameter, extraMarkings }: BundleCorrectionInput,
): void {
  const next = nextVersion(bundle.version, version);
  const present = bundle.ducts.length;
  if (ductCount < present) throw new Refusal(409, 'BUNDLE_DECREASE_REQUIRES_REVIEW');
  // Markings that don't parse count as none. That is refused below only if the new ducts need
  // some.
  const markings = z.array(ExtraMarkingInput).safeParse(extraMarkings).data ?? [];
  // Ducts without an identifier drop out here, so they don't count as duplicates of each other.
  const identifiers = [...bundle.ducts, ...markings].flatMap(({ identifier }) => identifier ?? []);
  // One marking is needed for each new duct above number 12. Going from 10 to 14 ducts needs 14 -
  // 12 = 2, from 13 to 15 needs 15 - 13 = 2, and from 6 to 10 needs none.
  const isMarked = markings.length === Math.max(0, ductCount - Math.max(12, present));
  if (!isMarked || new Set(identifiers).size < identifiers.length) {
    throw new Refusal(409, 'EXPLICIT_DUCT_MARKINGS_REQUIRED');
  }
  bundle.version = next;
  bundle.ducts.push(...createDucts(change, present, ductCount, markings));
  writeFields(bundle, change, { diameter });
}

export function addBundleLocation(
  project: ProjectRecord,
  bundle: BundleRecord,
  change: Change,
  { version, location: { type, id: objectId } }: BundleExtensionInput,
): void {
  const next = nextVersion(bundle.version, version);
  found(findPlace(project, type, objectId));
  // A place can be in a bundle only once, whatever id its location has.
  if (bundle.locations.some((location) => location.objectId === objectId)) throw new Refusal(409, 'CONFLICT');
  bundle.locations.push({ id: change.newId(), type, objectId });
  bundle.version = next;
  bundle.updatedAt = change.at;
  logActivity(project, change, 'BUNDLE_LOCATION_ADDED', 'MicroductBundle', bundle.id, { objectId });
}

/** Refuses to remove a place where a cable in the bundle ends, or will end after a prepared technical change. */
export function removeBundleLocation(
  project: ProjectRecord,
  bundle: BundleRecord,
  change: Change,
  { version, locationId }: { readonly version: number; readonly locationId: string },
): void {
  const next = nextVersion(bundle.version, version);
  const { objectId } = found(bundle.locations.find(({ id }) => id === locationId));
  // Joins the present ends of the cables with the foreseen ones, so a location stays as long as
  // either needs it.
  const ends = [...[...project.cables.values()].flatMap((cable) => cable.ends), ...foreseeEnds(project)];
  // Both conditions must hold for the same end. A cable that ends at this place in a duct of
  // another bundle doesn't block the removal.
  const isUsed = ends.some(
    ({ microductId, point }) =>
      placeIdOf(project, point) === objectId && bundle.ducts.some(({ id }) => id === microductId),
  );
  if (isUsed) throw new Refusal(409, 'BUNDLE_LOCATION_IN_USE');
  bundle.locations = bundle.locations.filter(({ id }) => id !== locationId);
  bundle.version = next;
  bundle.updatedAt = change.at;
  logActivity(project, change, 'BUNDLE_LOCATION_REMOVED', 'MicroductBundle', bundle.id, { objectId });
}
