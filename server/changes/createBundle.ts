/*
 * Creates a duct bundle in a project, together with its locations and ducts. createBundle passes
 * zero as the number of ducts present, while createDucts can also continue the numbering of a
 * bundle that already has some. createDucts only returns the new ducts, and the caller must attach
 * them.
 */
import type { BundleInput, ExtraMarkingInput } from '../../src/core/contracts/bundles.ts';
import { COLOR_CODES, type ColorCode } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import { found } from '../Refusal.ts';
import { findPlace } from '../records/findPlace.ts';
import type { BundleRecord, DuctRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';

export function createBundle(project: ProjectRecord, change: Change, input: BundleInput): BundleRecord {
  const { designation, diameter, ductCount, note, locations, extraMarkings } = input;
  // Looks up the places before the record is built, so that a missing one stops the creation with
  // nothing stored.
  for (const { type, id } of locations) found(findPlace(project, type, id));
  const bundle: BundleRecord = {
    id: change.newId(),
    createdAt: change.at,
    updatedAt: change.at,
    version: 0,
    designation,
    diameter,
    note,
    locations: locations.map(({ type, id }) => ({ id: change.newId(), type, objectId: id })),
    ducts: createDucts(change, 0, ductCount, extraMarkings),
  };
  project.bundles.set(bundle.id, bundle);
  logActivity(project, change, 'BUNDLE_CREATED', 'MicroductBundle', bundle.id, { designation, ductCount });
  return bundle;
}

/**
 * Creates the ducts that a bundle still lacks. The first twelve get the standard colours in order. Each further one
 * needs its own marking.
 */
export function createDucts(
  change: Change,
  present: number,
  ductCount: number,
  extraMarkings: readonly ExtraMarkingInput[],
): DuctRecord[] {
  // With 10 ducts present and 14 wanted, the slice yields the 11th and 12th colours, and two extra
  // markings complete the list. ductCount only limits the standard colours, so the caller must
  // send as many markings as are still lacking.
  const markings: { color: ColorCode; identifier: string | null }[] = [
    ...COLOR_CODES.slice(present, ductCount).map((color) => ({ color, identifier: null })),
    ...extraMarkings,
  ];
  // Numbers continue after the present ducts: with 10 present, the first new duct gets 0 + 10 + 1
  // = 11.
  return markings.map((marking, index) => ({
    id: change.newId(),
    number: present + index + 1,
    recordedColor: null,
    diameter: null,
    note: null,
    version: 0,
    ...marking,
  }));
}
