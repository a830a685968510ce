/*
 * Answers requests for POPs and for their EVS and cables. A list is filtered and put in order
 * first, and then goes to pageOfViews together with the function that describes one entry. The
 * requests that create something are for administrators. They pass the input and the change to a
 * create function, and answer with the view of the new record.
 */
import { PopCableInput } from '../../src/core/contracts/cables.ts';
import { EvsInput, PopInput } from '../../src/core/contracts/pops.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { createCable } from '../changes/createCable.ts';
import { createEvs, createPop } from '../changes/createPop.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { PopRecord } from '../records/network.ts';
import { cableView } from '../views/cableView.ts';
import { evsDetailView } from '../views/evsDetailView.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { evsView, popView } from '../views/popView.ts';
import { pageOfViews } from '../views/takePage.ts';

export const popRequests = [
  projectRequest('GET /pops', {}, ({ store, project, query }) => {
    // The whole list is sorted before a page is taken from it. Sorting each page by itself would
    // put POPs on the wrong pages.
    const pops = [...project.pops.values()]
      .filter(({ designation, address }) => matchesSearch(query, designation, address))
      .sort((a, b) => naturalCompare(a.designation, b.designation));
    return pageOfViews(query, pops, (pop) => popView(store, project, pop));
  }),

  projectRequest('GET /pops/:popId', {}, (call) => popView(call.store, call.project, popOf(call))),

  projectRequest('POST /pops', { adminOnly: true }, ({ store, project, read, change }) =>
    popView(store, project, createPop(project, change(), read(PopInput))),
  ),

  projectRequest('GET /pops/:popId/evs', {}, (call) => {
    const { project, query } = call;
    const pop = popOf(call);
    // Only the active plan counts, not a draft. If the POP has no active plan, the set is empty,
    // and a request with usedOnly=true gets an empty list.
    const used = new Set(findActivePlan(project, pop.id)?.assignments.map(({ evsId }) => evsId));
    // The list is limited to used EVS only if usedOnly is exactly "true". The search compares
    // text, so the number is converted for it, while the order follows the numeric value.
    const units = [...project.evs.values()]
      .filter(({ popId }) => popId === pop.id)
      .filter(({ id }) => query.get('usedOnly') !== 'true' || used.has(id))
      .filter(({ number }) => matchesSearch(query, String(number)))
      .sort((a, b) => a.number - b.number);
    return pageOfViews(query, units, (evs) => evsView(project, evs));
  }),

  projectRequest('POST /pops/:popId/evs', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    return evsView(project, createEvs(project, change(), popOf(call).id, read(EvsInput)));
  }),

  projectRequest('GET /pops/:popId/evs/:evsId', {}, ({ store, project, query, param }) => {
    const evs = found(project.evs.get(param('evsId')));
    const planId = query.get('planId');
    // Without a planId, the EVS is shown with the active plan of its POP, and there may be none. A
    // plan that the query names must exist.
    const plan = planId === null ? findActivePlan(project, evs.popId) : found(project.plans.get(planId));
    return evsDetailView(store, project, evs, plan);
  }),

  projectRequest('GET /pops/:popId/cables', {}, (call) => {
    const { store, project, query } = call;
    return pageOfViews(query, cablesAt(project, popOf(call).id), (cable) => cableView(store, project, cable));
  }),

  projectRequest('POST /pops/:popId/cables', { adminOnly: true }, (call) => {
    const { store, project, read } = call;
    // The values that createCable expects in another place or form are taken out here and in the
    // next line. What remains is passed on unchanged as the fields of the cable, so a new member
    // of PopCableInput ends up there unless it is taken out too.
    const { lineIdentifier, rezizCount, fibersPerTube, ...input } = read(PopCableInput);
    const { muffeId, kvzId, muffeDuctId, popDuctId, ...fields } = input;
    // The change is requested once and kept, because it provides the line identifier if the input
    // has none, and also creates the cable. Both then belong to the same change.
    const change = call.change();
    // End a is the POP. End b is the KVz if the input names one, and otherwise the Muffe, which
    // must then be given. The ducts are in the same order as the ends, with that of the POP first.
    const cable = createCable(project, change, {
      a: { kind: 'Pop', id: popOf(call).id },
      b: kvzId === undefined ? { kind: 'Muffe', id: found(muffeId) } : { kind: 'Kvz', id: kvzId },
      lineIdentifier: lineIdentifier ?? change.newId(),
      construction: { rezizCount, fibersPerTube },
      ductIds: [popDuctId, muffeDuctId],
      fields: { ...fields, origin: 'POP' },
    });
    return cableView(store, project, cable);
  }),
];

/**
 * Callers always get a record, because found refuses the request if the path names an unknown POP.
 */
function popOf({ project, param }: ProjectCall): PopRecord {
  return found(project.pops.get(param('popId')));
}
