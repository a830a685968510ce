/*
 * Lists a bundle's data with its duct count and labels each of its locations.
 */
import type { MicroductBundle } from '../../src/core/contracts/bundles.ts';
import { findPlace } from '../records/findPlace.ts';
import type { BundleRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';

export function bundleView(project: ProjectRecord, bundle: BundleRecord): MicroductBundle {
  const { id, designation, diameter, note, version, createdAt, updatedAt, ducts, locations } = bundle;
  return {
    id,
    projectId: project.id,
    designation,
    ductCount: ducts.length,
    diameter,
    note,
    version,
    createdAt,
    updatedAt,
    locations: locations.map((location) => {
      // A place with a `number` is labelled by it, any other by its designation. If the place
      // isn't found, the location stays in the list with an empty label.
      const place = findPlace(project, location.type, location.objectId);
      const label = place && ('number' in place ? place.number : place.designation);
      return { ...location, label: label ?? '' };
    }),
  };
}
