import type { QueryClient } from '@tanstack/react-query';
import { isAnswerLost } from '../core/api/isAnswerLost.ts';
import type { ServerWrite } from '../core/api/serverWrite.ts';
import type { Post } from '../core/api/settleWrite.ts';
import { isStaleWrite } from '../editing/forms/useVersionedForm.ts';

/**
 * Sends one write of a series. If its answer was lost, or if an earlier attempt at the series had already stored
 * it, returns what the server has stored, so that the series continues.
 */
export async function sendStep(cache: QueryClient, post: Post, step: ServerWrite): Promise<unknown> {
  try {
    return await post(step);
  } catch (error) {
    const isOpen = isAnswerLost(error) || isStaleWrite(error);
    if (!isOpen || typeof step.outcome !== 'function') throw error;
    const search = await step.outcome(cache, step);
    const found = await search?.();
    if (found === undefined) throw error;
    return found;
  }
}
