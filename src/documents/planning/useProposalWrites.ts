import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { isAnswerLost } from '../../core/api/sendCreation.ts';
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
import { describeReviews, sendReviews } from './reviewProposals.ts';

/** Names the writes of splice planning for `useIsMutating`. */
export const SPLICE_PLANNING = 'splicePlanning';

/** A form names the version that its input is based on. */
export type Review = Omit<ProposalReviewInput, 'planVersion' | 'version'> & Partial<VersionInput>;

/** The decisions on proposals of a list. */
export function useProposalWrites(projectId: string, query: ListQuery<ListedProposal>) {
  const [sent, setSent] = useState<readonly ListedProposal[]>([]);
  const write = useServerWrite('everything', { name: SPLICE_PLANNING, send });

  // What was sent without an answer shows in the records, and then the failure is none.
  const rows = query.data?.items ?? [];
  const hasArrived =
    isAnswerLost(write.error) &&
    sent.every(({ id, version }) => rows.find((row) => row.id === id)?.version !== version);

  function decide(proposals: readonly ListedProposal[], request: ServerWrite, then?: AfterWrite) {
    setSent(proposals);
    write.mutate(request, {
      ...then,
      onError(error) {
        then?.onError(error);
        // Without an answer the list isn't read anew by itself.
        if (isAnswerLost(error)) void query.refetch();
      },
    });
  }

  return {
    write: { ...write, error: hasArrived ? null : write.error },
    /** Whether what was sent last has arrived although its answer got lost. */
    hasArrived,
    review(proposals: readonly ListedProposal[], input: Review, then?: AfterWrite) {
      const reviews = proposals.map(({ id, planId, version }) => ({
        id,
        planId,
        input: { version, ...input },
      }));
      decide(proposals, describeReviews(projectId, reviews), then);
    },
    askForSiteReview(proposal: ListedProposal, reason: string) {
      const path = apiPath`/projects/${projectId}/project-audit/proposals/${proposal.id}/site-review`;
      const input = { version: proposal.version, reason };
      decide([proposal], serverWrite<SiteReviewInput>('POST', path, input));
    },
  };
}

function send(write: ServerWrite): Promise<unknown> {
  return 'reviews' in write.body ? sendReviews(write) : sendWrite(write);
}
