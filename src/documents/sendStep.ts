import type { QueryClient } from '@tanstack/react-query';
import { type ServerWrite, sendWrite } from '../core/api/serverWrite.ts';
import { isStaleWrite } from '../editing/useVersionedForm.ts';

/** Sends one of a series. Where a series whose answer got lost is sent again, the steps that it had done count as done. */
export async function sendStep(cache: QueryClient, step: ServerWrite): Promise<unknown> {
  try {
    return await sendWrite(step);
  } catch (error) {
    if (!isStaleWrite(error) || typeof step.outcome !== 'function') throw error;
    const search = await step.outcome(cache, step);
    const found = await search?.();
    if (found === undefined) throw error;
    return found;
  }
}
