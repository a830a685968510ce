/*
 * Answers administrators' requests for the topology of an analysis, for a single item in it, and
 * for decisions on an item. Each route first resolves the analysis from the path and requires its
 * result. The list combines a filtered page with figures on the whole topology, while a decision
 * changes an item that is then sent back.
 */
import { type AnalysisTopology, TopologyDecisionInput } from '../../src/core/contracts/recognition.ts';
import { decideTopology } from '../changes/decideTopology.ts';
import { requireResult } from '../documents/analysisProgress.ts';
import { filterTopology } from '../documents/filterTopology.ts';
import { rateEvs } from '../documents/rateEvs.ts';
import { makeTree } from '../documents/topologyTree.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { takePage } from '../views/takePage.ts';
import { analysisOf } from './analysisRequests.ts';

const adminOnly = { adminOnly: true } as const;

/**
 * The connections between objects that an analysis derives from a document, and the reviewers' decisions on them.
 */
export const topologyRequests = [
  projectRequest('GET /analyses/:analysisId/topology', adminOnly, (call): AnalysisTopology => {
    const { project, query } = call;
    const run = requireResult(analysisOf(call));
    const { topology } = run;
    const count = (isMeant: (item: (typeof topology)[number]) => boolean) => topology.filter(isMeant).length;
    // The query narrows only the page of items. Statistics and tree are made from the whole
    // topology, so they stay the same while the user filters. For sections other than "evs", the
    // last spread gets false and adds no field, so quality is missing rather than null.
    return {
      ...takePage(query, filterTopology(topology, query)),
      statistics: {
        nodes: count(({ kind }) => !!kind),
        edges: count(({ type }) => !!type),
        exact: count(({ category }) => category === 'EXACT'),
        review: count(({ category }) => category === 'REVIEW'),
        conflict: count(({ category }) => category === 'CONFLICT'),
        confirmed: count(({ status }) => status === 'CONFIRMED'),
      },
      tree: makeTree(topology),
      ...(query.get('section') === 'evs' && { quality: rateEvs(project, run) }),
    };
  }),

  projectRequest('GET /analyses/:analysisId/topology/:itemId', adminOnly, (call) => itemOf(call)),

  projectRequest('PATCH /analyses/:analysisId/topology/:itemId', adminOnly, (call) => {
    const { project, read, change } = call;
    // The item is looked up before the decision and returned after it, so the answer shows the
    // decision only because decideTopology works on this very object.
    const item = itemOf(call);
    decideTopology(project, analysisOf(call), item, change(), read(TopologyDecisionInput));
    return item;
  }),
];

function itemOf(call: ProjectCall) {
  return found(requireResult(analysisOf(call)).topology.find(({ id }) => id === call.param('itemId')));
}
