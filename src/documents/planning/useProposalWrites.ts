import { apiPath } from '../../core/api/apiPath.ts';
import { type ServerWrite, sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type {
  ListedProposal,
  ProposalReviewInput,
  SiteReviewInput,
} from '../../core/contracts/documentPlanning.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import type { ListQuery } from '../../core/ui/PagedList.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import type { AfterWrite } from '../../editing/useVersionedForm.ts';
import { useRowWrites } from '../useRowWrites.ts';
import { describeReviews, sendReviews } from './reviewProposals.ts';

/** Names the writes of splice planning for `useIsMutating`. */
export const SPLICE_PLANNING = 'splicePlanning';

/** A form names the version that its input is based on. */
export type Review = Omit<ProposalReviewInput, 'planVersion' | 'version'> & Partial<VersionInput>;

/** The decisions on proposals of a list. */
export function useProposalWrites(projectId: string, query: ListQuery<ListedProposal>) {
  const rowWrites = useRowWrites(query, useServerWrite('everything', { name: SPLICE_PLANNING, send }));
  return {
    ...rowWrites,
    review(proposals: readonly ListedProposal[], input: Review, then?: AfterWrite) {
      const reviews = proposals.map(({ id, planId, version }) => ({
        id,
        planId,
        input: { version, ...input },
      }));
      rowWrites.send(proposals, describeReviews(projectId, reviews), then);
    },
    askForSiteReview(proposal: ListedProposal, reason: string) {
      const path = apiPath`/projects/${projectId}/project-audit/proposals/${proposal.id}/site-review`;
      const input = { version: proposal.version, reason };
      rowWrites.send([proposal], serverWrite<SiteReviewInput>('POST', path, input));
    },
  };
}

function send(write: ServerWrite): Promise<unknown> {
  return 'reviews' in write.body ? sendReviews(write) : sendWrite(write);
}
