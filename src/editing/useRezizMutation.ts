import { useQueryClient } from '@tanstack/react-query';
import { useContext } from 'react';
import { type ServerWrite, sendWrite } from '../core/api/serverWrite.ts';
import { DraftStoreContext } from './DraftStoreContext.ts';
import { movePlanDrafts, readPlanStep } from './planDrafts.ts';
import { prepareAssignmentBody } from './prepareAssignmentBody.ts';
import { storePlanAnswer } from './storePlanAnswer.ts';
import { useServerWrite } from './useServerWrite.ts';

/**
 * The write of the screens of cables, ducts, POPs and splice plans; its path begins with "/projects/" and the project's
 * id. To repeat a failed one, pass the same object again. `deliver` may know more than the server's word.
 */
export function useRezizMutation(deliver: (write: ServerWrite) => Promise<unknown> = sendWrite) {
  const cache = useQueryClient();
  const drafts = useContext(DraftStoreContext);
  return useServerWrite('fibre', {
    send: (write) => deliver({ ...write, body: prepareAssignmentBody(write.path, write.method, write.body) }),
    async onAnswer(answer, write) {
      const step = readPlanStep(write, answer, await storePlanAnswer(cache, answer));
      if (drafts && step) movePlanDrafts(drafts, step);
    },
  });
}
