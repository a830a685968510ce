import { useQueryClient } from '@tanstack/react-query';
import { useContext } from 'react';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { DraftStoreContext } from '../forms/DraftStoreContext.ts';
import { movePlanDrafts, readPlanStep } from './planDrafts.ts';
import { prepareAssignmentBody } from './prepareAssignmentBody.ts';
import { storePlanAnswer } from './storePlanAnswer.ts';
import { useServerWrite } from './useServerWrite.ts';

/**
 * Writes for the screens of cables, ducts, POPs and splice plans. The path must begin with "/projects/" and the
 * project's id.
 */
export function useFibreWrite() {
  return useServerWrite('fibre', {
    send: (write, post) =>
      post({ ...write, body: prepareAssignmentBody(write.path, write.method, write.body) }),
    onAnswer: usePlanAnswer(),
  });
}

/**
 * For every write that changes a splice plan: shows the plan from the answer immediately, and updates the user's
 * other drafts for it.
 */
export function usePlanAnswer() {
  const cache = useQueryClient();
  const drafts = useContext(DraftStoreContext);
  return async (answer: unknown, write: ServerWrite) => {
    const step = readPlanStep(write, answer, await storePlanAnswer(cache, answer));
    if (drafts && step) movePlanDrafts(drafts, step);
  };
}
