import { z } from 'zod';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type ServerWrite, sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { ProposalReviewInput } from '../../core/contracts/documentPlanning.ts';
import { uuid } from '../../core/contracts/fields.ts';
import { PlanningContext } from '../../core/contracts/planning.ts';

const ProposalReview = z.object({
  id: uuid,
  planId: uuid,
  input: ProposalReviewInput.omit({ planVersion: true }),
});
export type ProposalReview = z.infer<typeof ProposalReview>;

const ReviewSeries = z.object({ projectId: uuid, reviews: z.array(ProposalReview) });
type ReviewSeries = z.infer<typeof ReviewSeries>;

/** Several reviews as one write, so that what they change is read anew once, at their end. */
export function describeReviews(projectId: string, reviews: ProposalReview[]): ServerWrite {
  const path = apiPath`/projects/${projectId}/planning/proposals`;
  return serverWrite<ReviewSeries>('POST', path, { projectId, reviews });
}

/** One after the other, each with the version that its plan has just then. The first failure ends them. */
export async function sendReviews({ path, body }: ServerWrite): Promise<void> {
  const { projectId, reviews } = ReviewSeries.parse(body);
  for (const { id, planId, input } of reviews) {
    const answer = await apiFetch(apiPath`/projects/${projectId}/planning/context/${planId}`);
    const planVersion = PlanningContext.parse(answer).plan.version;
    const reviewPath = joinPaths(path, apiPath`/${id}/review`);
    await sendWrite(serverWrite<ProposalReviewInput>('POST', reviewPath, { ...input, planVersion }));
  }
}
