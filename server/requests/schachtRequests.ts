/*
 * Lists and shows the manholes of a project, and lets administrators add manholes and the Muffen
 * in them. A list is filtered by the search text, sorted, reversed if asked and only then cut into
 * a page, so that the order holds across pages. Both creating routes answer with the view of the
 * new record.
 */
import { MuffeInput } from '../../src/core/contracts/muffe.ts';
import { SchachtInput } from '../../src/core/contracts/schacht.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { SchachtRecord } from '../records/network.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { muffeView, schachtView } from '../views/muffeView.ts';
import { pageOfViews } from '../views/takePage.ts';

export const schachtRequests = [
  projectRequest('GET /schachts', {}, ({ project, query }) => {
    // Filtering yields a new array, so sorting and reversing in place leave the stored order
    // alone.
    const manholes = [...project.schachts.values()]
      .filter(({ number, address }) => matchesSearch(query, number, address))
      .sort(compareBy(query.get('sort')));
    // Reversing also turns around manholes that compare as equal, so the descending list is the
    // exact mirror of the ascending one. Any order other than 'desc' counts as ascending.
    const sorted = query.get('order') === 'desc' ? manholes.reverse() : manholes;
    return pageOfViews(query, sorted, (schacht) => schachtView(project, schacht));
  }),

  projectRequest('GET /schachts/:schachtId', {}, (call) => schachtView(call.project, schachtOf(call))),

  projectRequest('POST /schachts', { adminOnly: true }, ({ project, read, change }) =>
    schachtView(project, createSchacht(project, change(), read(SchachtInput))),
  ),

  projectRequest('POST /schachts/:schachtId/muffen', { adminOnly: true }, (call) => {
    const { store, project, read, change } = call;
    const { designation } = read(MuffeInput);
    // The manhole comes from the path, not from the body, so an unknown id is refused before
    // anything is created.
    return muffeView(store, project, createMuffe(project, change(), schachtOf(call).id, designation));
  }),
];

function schachtOf({ project, param }: ProjectCall): SchachtRecord {
  return found(project.schachts.get(param('schachtId')));
}

/**
 * An unknown or missing field isn't refused but falls back to the number.
 */
function compareBy(field: string | null): (a: SchachtRecord, b: SchachtRecord) => number {
  // The times are compared as text, which gives their order in time as long as all have the same
  // sortable format.
  if (field === 'updatedAt') return (a, b) => a.updatedAt.localeCompare(b.updatedAt);
  if (field === 'address') return (a, b) => naturalCompare(a.address, b.address);
  return (a, b) => naturalCompare(a.number, b.number);
}
