import { useQueryClient } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type {
  ListedProposal,
  ProposalReviewInput,
  SiteReviewInput,
} from '../../core/contracts/documentPlanning.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useServerWrite, type WriteCallbacks } from '../../editing/writing/useServerWrite.ts';
import { describeReviews, proposalPath, searchSiteReview, sendReviews } from './reviewProposals.ts';

/** Names for `useIsMutating`: for the writes of splice planning, and for its previews, which store nothing. */
export const SPLICE_PLANNING = 'splicePlanning';
export const SPLICE_PREVIEW = 'splicePreview';

/**
 * A decision about proposals. `version` is only set by a form, which knows the version that its input is based on.
 */
export type Review = Omit<ProposalReviewInput, 'planVersion' | 'version'> & Partial<VersionInput>;

/** Sends the user's decisions about proposals. */
export function useProposalWrites(projectId: string, { markUsed }: Reason) {
  const cache = useQueryClient();
  const write = useServerWrite('everything', {
    name: SPLICE_PLANNING,
    send: (sent, post) => ('reviews' in sent.body ? sendReviews(cache, post, sent) : post(sent)),
    onAnswer: markUsed,
  });
  return {
    write,
    review(proposals: readonly ListedProposal[], input: Review, then: WriteCallbacks) {
      const decide = ({ version }: ListedProposal) => ({ version, ...input });
      write.mutate(describeReviews(projectId, proposals, decide), then);
    },
    askForSiteReview(proposal: ListedProposal, reason: string, then: WriteCallbacks) {
      const path = apiPath`/projects/${projectId}/project-audit/proposals/${proposal.id}/site-review`;
      const input = { version: proposal.version, reason };
      const search = searchSiteReview(projectId, proposal);
      const versionOf = proposalPath(projectId, proposal.id);
      write.mutate(serverWrite<SiteReviewInput>('POST', path, input, search, { versionOf }), then);
    },
  };
}
