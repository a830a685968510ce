/*
 * Looks up a microduct together with its bundle and fills the gaps in the duct's own data. A duct
 * only has its full meaning with its bundle, which supplies the diameter where the duct has none.
 */
import type { Microduct } from '../../src/core/contracts/bundles.ts';
import { findDuct } from '../records/findPlace.ts';
import type { BundleRecord, DuctRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';

/** A duct and its bundle. Undefined if there is no such duct. */
export function ductView(project: ProjectRecord, ductId: string | null) {
  const place = findDuct(project, ductId);
  if (place === undefined) return undefined;
  const { id, designation } = place.bundle;
  return { microduct: microductView(project, place.bundle, place.duct), bundle: { id, designation } };
}

export function microductView(project: ProjectRecord, bundle: BundleRecord, duct: DuctRecord): Microduct {
  // recordedColor is taken out of the spread so that it doesn't reach the client as a field of its
  // own. It replaces the planned color if it is set.
  const { recordedColor, ...fields } = duct;
  return {
    ...fields,
    color: recordedColor ?? duct.color,
    diameter: duct.diameter ?? bundle.diameter,
    bundleId: bundle.id,
    projectId: project.id,
  };
}
