import type { QueryClient } from '@tanstack/react-query';
import { z } from 'zod';
import { type ApiPath, apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { type PrepareSearch, searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { Post } from '../../core/api/settleWrite.ts';
import {
  ListedProposal,
  ProposalContext,
  ProposalReviewInput,
} from '../../core/contracts/documentPlanning.ts';
import { uuid } from '../../core/contracts/fields.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { sendStep } from '../sendStep.ts';

const ProposalReview = z.object({
  id: uuid,
  planId: uuid,
  /** The name of the closure or POP, which is used to search for the proposal. */
  owner: z.string(),
  input: ProposalReviewInput.omit({ planVersion: true }),
});
type ProposalReview = z.infer<typeof ProposalReview>;

const ReviewSeries = z.object({ projectId: uuid, reviews: z.array(ProposalReview) });
type ReviewSeries = z.infer<typeof ReviewSeries>;

type Decision = Omit<ProposalReviewInput, 'planVersion'>;

/** Combines several reviews into one write, so that the data that they change is only refetched once. */
export function describeReviews(
  projectId: string,
  proposals: readonly ListedProposal[],
  decide: (proposal: ListedProposal) => Decision,
): ServerWrite {
  const reviews = proposals.map((proposal) => ({
    id: proposal.id,
    planId: proposal.planId,
    owner: nameToSearch(proposal),
    input: decide(proposal),
  }));
  return serverWrite<ReviewSeries>('POST', proposalsPath(projectId), { projectId, reviews }, searchAll);

  async function searchAll(...write: Parameters<PrepareSearch>) {
    const searches = await Promise.all(reviews.map((review) => searchReview(projectId, review)(...write)));
    return async () => {
      const found = await Promise.all(searches.map((search) => search?.()));
      return found.includes(undefined) ? undefined : found;
    };
  }
}

/** Sends the reviews one after the other, each with the current version of its plan. Stops at the first error. */
export async function sendReviews(cache: QueryClient, post: Post, write: ServerWrite): Promise<unknown> {
  const { projectId, reviews } = ReviewSeries.parse(write.body);
  for (const review of reviews) {
    const { id, planId, input } = review;
    const answer = await apiFetch(apiPath`/projects/${projectId}/planning/context/${planId}`);
    const planVersion = readAnswer(ProposalContext, answer).plan.version;
    const versionOf = proposalPath(projectId, id);
    const path = joinPaths(versionOf, apiPath`/review`);
    const search = searchReview(projectId, review);
    await sendStep(
      cache,
      post,
      serverWrite<ProposalReviewInput>('POST', path, { ...input, planVersion }, search, { versionOf }),
    );
  }
  return {};
}

/** The state of a proposal after each decision. */
export const stateAfter = { ACCEPT: 'RESOLVED', REJECT: 'DISMISSED', SUPERSEDE: 'SUPERSEDED' } as const;

function searchReview(projectId: string, { id, owner, input }: ProposalReview): PrepareSearch {
  return searchProposal(projectId, owner, stateAfter[input.action], (row) => row.id === id);
}

/**
 * Finds out whether a request for a check on site was stored. The proposal then stays open, but its category isn't
 * PROPOSED any more.
 */
export function searchSiteReview(projectId: string, proposal: ListedProposal): PrepareSearch {
  const { id, version } = proposal;
  return searchProposal(
    projectId,
    nameToSearch(proposal),
    'OPEN',
    (row) => row.id === id && row.version > version && row.reviewCategory !== 'PROPOSED',
  );
}

/** Searches the proposals of the owner that are in the given state, since a proposal can't be fetched by its id. */
function searchProposal(
  projectId: string,
  owner: string,
  state: ListedProposal['state'],
  isWritten: (row: ListedProposal) => boolean,
): PrepareSearch {
  const path = withQuery(proposalsPath(projectId), { state, search: owner });
  const query = readAllQuery(queryKeys.splicePlanning(projectId, path), path, ListedProposal);
  return searchChange(query, (rows) => rows.some(isWritten));
}

function nameToSearch({ plan: { muffe, pop } }: ListedProposal): string {
  return (muffe ?? pop)?.designation ?? '';
}

/** Path of a proposal. Writes name it as the record whose version they contain. */
export function proposalPath(projectId: string, id: string): ApiPath {
  return joinPaths(proposalsPath(projectId), apiPath`/${id}`);
}

function proposalsPath(projectId: string): ApiPath {
  return apiPath`/projects/${projectId}/planning/proposals`;
}
