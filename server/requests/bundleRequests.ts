/*
 * Serves the bundles of a project: anyone with access to the project may read them, while creating
 * one or changing its places takes an administrator. A change finds the bundle, lets a change
 * function alter that record, and answers with a view of the same record, so the client sees the
 * state after the change.
 */
import { BundleExtensionInput, BundleInput } from '../../src/core/contracts/bundles.ts';
import { VersionInput } from '../../src/core/contracts/fields.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { addBundleLocation, removeBundleLocation } from '../changes/changeBundle.ts';
import { createBundle } from '../changes/createBundle.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { BundleRecord } from '../records/network.ts';
import { bundleView } from '../views/bundleView.ts';
import { microductView } from '../views/ductView.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { pageOfViews } from '../views/takePage.ts';

/** Bundles of microducts, and the places that they run past. */
export const bundleRequests = [
  projectRequest('GET /bundles', {}, ({ project, query }) => {
    // The first parameter present wins: with both `schachtId` and `kvzId`, the latter is ignored.
    // One id is enough, because places of all types are compared by `objectId`. Null means that
    // bundles aren't filtered by place.
    const placeId = query.get('schachtId') ?? query.get('kvzId') ?? query.get('popId');
    const bundles = [...project.bundles.values()]
      .filter(({ locations }) => placeId === null || locations.some(({ objectId }) => objectId === placeId))
      .filter(({ designation }) => matchesSearch(query, designation))
      .sort((a, b) => naturalCompare(a.designation, b.designation));
    return pageOfViews(query, bundles, (bundle) => bundleView(project, bundle));
  }),

  projectRequest('GET /bundles/:bundleId', {}, (call) => bundleView(call.project, bundleOf(call))),

  projectRequest('POST /bundles', { adminOnly: true }, ({ project, read, change }) =>
    bundleView(project, createBundle(project, change(), read(BundleInput))),
  ),

  projectRequest('GET /bundles/:bundleId/ducts', {}, (call) => {
    const bundle = bundleOf(call);
    return pageOfViews(call.query, bundle.ducts, (duct) => microductView(call.project, bundle, duct));
  }),

  projectRequest('POST /bundles/:bundleId/locations', { adminOnly: true }, (call) => {
    const bundle = bundleOf(call);
    addBundleLocation(call.project, bundle, call.change(), call.read(BundleExtensionInput));
    return bundleView(call.project, bundle);
  }),

  projectRequest('DELETE /bundles/:bundleId/locations/:locationId', { adminOnly: true }, (call) => {
    const bundle = bundleOf(call);
    // The place is named in the path and the version in the body. The path comes last, so it wins
    // over a `locationId` in the body.
    const input = { ...call.read(VersionInput), locationId: call.param('locationId') };
    removeBundleLocation(call.project, bundle, call.change(), input);
    return bundleView(call.project, bundle);
  }),
];

/**
 * Looks only in the project of the call, so the id of a bundle in another project isn't found.
 */
function bundleOf({ project, param }: ProjectCall): BundleRecord {
  return found(project.bundles.get(param('bundleId')));
}
