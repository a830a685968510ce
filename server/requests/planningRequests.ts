/*
 * Turns applied imports into proposals for splices, then lists, filters and reviews them. Preview
 * and generate run the same write from proposeSplices: the first on a copy, the second on the
 * project, with the token from the preview. Listing filters the finished views rather than the
 * records, as most filters need the names of cables and owners. Both review requests change the
 * proposal record first and answer with its view afterwards.
 */
import {
  type ListedProposal,
  PlanningGenerateInput,
  type PlanningOwners,
  PlanningPreviewInput,
  type PlanningSource,
  ProposalReviewInput,
  SiteReviewInput,
} from '../../src/core/contracts/documentPlanning.ts';
import { containsText } from '../../src/core/display/containsText.ts';
import { applyPreviewed, previewOnCopy } from '../changes/previewOnCopy.ts';
import { requestSiteReview, reviewProposal } from '../changes/reviewProposal.ts';
import { proposeSplices } from '../document-imports/proposeSplices.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { ProposalRecord } from '../records/corrections.ts';
import { findCable } from '../records/findCable.ts';
import type { ProjectRecord } from '../records/project.ts';
import { listedProposalView } from '../views/listedProposalView.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { pageOfViews, takePage } from '../views/takePage.ts';

const adminOnly = { adminOnly: true } as const;

/** Creating drafts of splice plans from applied imports. */
export const planningRequests = [
  projectRequest('GET /planning/owners', adminOnly, ({ project, query }): PlanningOwners => {
    const muffen = [...project.muffen.values()].map(({ id, designation, schachtId }) => {
      // Each Muffe needs its Schacht: one that is missing ends the whole request, not just its
      // row.
      const { number, address } = found(project.schachts.get(schachtId));
      return { id, designation, schacht: { number, address } };
    });
    const pops = [...project.pops.values()].map(({ id, designation, address }) => {
      return { id, designation, address };
    });
    // Muffen and POPs are paged separately with the same query, so one of the two lists can run
    // out while the other goes on.
    const muffePage = takePage(
      query,
      muffen.filter(({ designation, schacht: { number, address } }) =>
        matchesSearch(query, number, designation, address),
      ),
    );
    const popPage = takePage(
      query,
      pops.filter(({ designation, address }) => matchesSearch(query, designation, address)),
    );
    // Revisions are looked up only for the Muffen on this page. `hasNext` is true if either list
    // goes on: page 2 of 20 covers 40 entries, so a total of 41 has a next page and 40 has none.
    return {
      muffen: muffePage.items.map((muffe) => ({ ...muffe, splicePlans: listRevisions(project, muffe.id) })),
      pops: popPage.items,
      hasNext: [muffePage, popPage].some(({ page, pageSize, total }) => page * pageSize < total),
    };
  }),

  projectRequest('GET /planning/sources', adminOnly, ({ project, query }) => {
    // `filter` has already made a new array, so reversing it in place doesn't touch the project.
    // The application added last comes first.
    const applied = [...project.importApplications.values()].filter(({ status }) => status === 'APPLIED');
    return pageOfViews(query, applied.reverse(), (application): PlanningSource => {
      const { title, documentVersion } = found(project.documents.get(application.documentId));
      const { id, analysisId: jobId, createdAt } = application;
      return { id, jobId, createdAt, document: { title, documentVersion } };
    });
  }),

  projectRequest('GET /planning/proposals', adminOnly, ({ project, query }) => {
    const proposals = newestPlansFirst([...project.proposals.values()]);
    // The views have to exist before filtering, and paging comes last, so that the page is cut
    // from the matches alone.
    const views = proposals.map((proposal) => listedProposalView(project, proposal));
    const isWanted = proposalFilter(project, query);
    return takePage(query, views.filter(isWanted));
  }),

  projectRequest('POST /planning/preview', adminOnly, ({ project, read, change }) => {
    const { ownerType: ownerKind, ownerId, applicationId } = read(PlanningPreviewInput);
    // Generate passes the same two ids in the same order, together with the token given out here.
    // Change both calls together.
    const asked = [ownerId, applicationId];
    return previewOnCopy(project, asked, proposeSplices({ ownerKind, ownerId }, applicationId, change()));
  }),

  projectRequest('POST /planning/generate', adminOnly, ({ project, read, change }) => {
    const { ownerType: ownerKind, ownerId, applicationId, token, reason } = read(PlanningGenerateInput);
    // Built like the write of the preview, but with the reason added. A token that no longer fits
    // is refused, for instance when it is used a second time.
    const write = proposeSplices({ ownerKind, ownerId }, applicationId, change(), reason);
    return applyPreviewed(project, [ownerId, applicationId], token, write);
  }),

  projectRequest('POST /planning/proposals/:proposalId/review', adminOnly, (call) => {
    const { project, read, change } = call;
    const proposal = proposalOf(call);
    reviewProposal(project, proposal, change(), read(ProposalReviewInput));
    return listedProposalView(project, proposal);
  }),

  projectRequest('POST /project-audit/proposals/:proposalId/site-review', adminOnly, (call) => {
    const { project, read, change } = call;
    const proposal = proposalOf(call);
    requestSiteReview(project, proposal, change(), read(SiteReviewInput));
    return listedProposalView(project, proposal);
  }),
];

function proposalOf({ project, param }: ProjectCall): ProposalRecord {
  return found(project.proposals.get(param('proposalId')));
}

/**
 * Lists the highest revision first. The spread copies the plans, so sorting doesn't disturb the
 * map.
 */
function listRevisions({ plans }: ProjectRecord, ownerId: string) {
  return [...plans.values()]
    .filter((plan) => plan.ownerId === ownerId)
    .sort((a, b) => b.revision - a.revision)
    .map(({ id, revision, status }) => ({ id, revision, status }));
}

/** Sorts the plan with the latest proposal first. Proposals for the same plan keep their order. */
function newestPlansFirst(proposals: readonly ProposalRecord[]): ProposalRecord[] {
  // A later entry replaces an earlier one with the same key, so each plan ends up with the index
  // of its last proposal. For proposals of plans A, B, A the map holds A: 2 and B: 1, and the
  // result is A, A, B. The sort is stable, which keeps the order within a plan.
  const lastIndex = new Map(proposals.map(({ planId }, index) => [planId, index]));
  const indexOf = ({ planId }: ProposalRecord) => lastIndex.get(planId) ?? 0;
  return proposals.toSorted((a, b) => indexOf(b) - indexOf(a));
}

/** Matches proposals that pass all filters of the query. */
function proposalFilter(project: ProjectRecord, query: URLSearchParams) {
  // A filter that is missing or blank lets everything through. Otherwise one matching text is
  // enough, and missing texts are skipped.
  const contains = (name: string, texts: readonly (string | null | undefined)[]) => {
    const wanted = query.get(name)?.trim() ?? '';
    return wanted === '' || texts.some((text) => text && containsText([text], wanted));
  };
  // Compares whole values, either as text or as a number: `hk=1` matches tube 1 but not tube 10.
  // For a word such as `OPEN` the number is NaN, which equals nothing, so only the text comparison
  // counts.
  const equals = (name: string, values: readonly unknown[]) => {
    const wanted = query.get(name);
    return !wanted || values.some((value) => value === wanted || value === Number(wanted));
  };
  return (proposal: ListedProposal): boolean => {
    const { plan, sourceTube, targetTube, evsNumber, planningContext } = proposal;
    // A reserve has no target tube, so it is dropped before the cables are read.
    const tubes = [sourceTube, targetTube].filter((tube) => tube != null);
    const cables = tubes.flatMap(({ connection }) => [
      connection.cableDesignation,
      connection.lineIdentifier,
    ]);
    const schacht = [plan.muffe?.schacht.number, plan.muffe?.schacht.address];
    const names = [...cables, ...schacht, plan.muffe?.designation, plan.pop?.designation];
    // All filters have to pass. `evs` accepts the number of the proposal itself or the planned one
    // from its context, while the free search only sees the former, written like "EVS 70".
    return (
      equals('category', [proposal.reviewCategory]) &&
      equals('state', [proposal.state]) &&
      contains('schacht', [plan.muffe?.schacht.number]) &&
      contains('muffe', [plan.muffe?.designation]) &&
      contains('kvz', listCabinets(project, proposal)) &&
      contains('cable', cables) &&
      equals('evs', [evsNumber, planningContext?.plannedEvsNumber]) &&
      equals('hk', [sourceTube.number]) &&
      equals('bd', [targetTube?.number]) &&
      matchesSearch(query, ...names.filter((name) => name != null), evsNumber ? `EVS ${evsNumber}` : '')
    );
  };
}

/** Lists the numbers of the KVz at the ends of both cables. */
function listCabinets(project: ProjectRecord, { sourceTubeId, targetTubeId }: ListedProposal): string[] {
  // Goes from each tube to its cable and on to both cable ends. An end that isn't a KVz adds
  // nothing, nor does a missing tube or cable. A KVz shared by both cables is listed twice, which
  // doesn't matter to a filter that needs one match.
  return [sourceTubeId, targetTubeId].flatMap((tubeId) => {
    const cable = findCable(project, project.tubes.get(tubeId ?? '')?.cableId ?? '');
    return cable?.ends.flatMap(({ point }) => project.kvz.get(point.id)?.number ?? []) ?? [];
  });
}
