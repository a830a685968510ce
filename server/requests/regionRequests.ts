/*
 * Lists, shows, adds, changes and removes the regions of one document. Reading is open to every
 * role, while the three changing routes are for administrators only. Routes with a region id go
 * through regionOf, which ties the region to the document in the path before anything is shown or
 * changed. Updating and removing also hand the document to the change functions.
 */
import { VersionInput } from '../../src/core/contracts/fields.ts';
import { SourceRegionInput, SourceRegionUpdateInput } from '../../src/core/contracts/sourceRegions.ts';
import { addRegion, removeRegion, updateRegion } from '../changes/changeRegion.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { Refusal } from '../Refusal.ts';
import type { RegionRecord } from '../records/documents.ts';
import { regionView } from '../views/documentView.ts';
import { pageOfViews } from '../views/takePage.ts';
import { documentOf } from './documentRequests.ts';

/** Regions on the pages of a document that contain information about the network. */
export const regionRequests = [
  projectRequest('GET /documents/:documentId/regions', {}, (call) => {
    const { project, query } = call;
    const { id } = documentOf(call);
    // Without a page number, the first page is meant. Text that isn't a number becomes NaN, which
    // equals no page, so the list is empty rather than refused.
    const pageNumber = Number(query.get('pageNumber') ?? 1);
    const regions = [...project.regions.values()].filter(
      (region) => region.documentId === id && region.pageNumber === pageNumber,
    );
    return pageOfViews(query, regions, regionView);
  }),

  projectRequest('GET /documents/:documentId/regions/:regionId', {}, (call) => regionView(regionOf(call))),

  projectRequest('POST /documents/:documentId/regions', { adminOnly: true, maxBytes: 64 * 1024 }, (call) => {
    const { project, read, change } = call;
    return regionView(addRegion(project, documentOf(call), change(), read(SourceRegionInput)));
  }),

  projectRequest('PATCH /documents/:documentId/regions/:regionId', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    const region = regionOf(call);
    updateRegion(project, documentOf(call), region, change(), read(SourceRegionUpdateInput));
    // The view is built from the same record after the update, so it shows what updateRegion
    // changed in place.
    return regionView(region);
  }),

  projectRequest('DELETE /documents/:documentId/regions/:regionId', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    // Even a removal needs a body, because the version in it tells which state of the region the
    // user wants to remove.
    removeRegion(project, documentOf(call), regionOf(call), change(), read(VersionInput).version);
    return {};
  }),
];

/**
 * Finds the region named in the path, but only within its document. The document is resolved
 * first, so a problem with it is reported before one with the region.
 */
function regionOf(call: ProjectCall): RegionRecord {
  const { id } = documentOf(call);
  const region = call.project.regions.get(call.param('regionId'));
  // A region that doesn't exist gives undefined here, which differs from the id too. One check
  // therefore covers both unknown regions and those of other documents, with the same answer.
  if (region?.documentId !== id) throw new Refusal(404, 'PDF_REGION_UNAVAILABLE');
  return region;
}
