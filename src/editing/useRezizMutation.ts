import { useQueryClient } from '@tanstack/react-query';
import { type ServerWrite, sendWrite } from '../core/api/serverWrite.ts';
import { prepareAssignmentBody } from './prepareAssignmentBody.ts';
import { storePlanAnswer } from './storePlanAnswer.ts';
import { useServerWrite } from './useServerWrite.ts';

/**
 * The write of the screens of cables, ducts, POPs and splice plans; its path begins with "/projects/" and the project's
 * id. To repeat a failed one, pass the same object again. `deliver` may know more than the server's word.
 */
export function useRezizMutation(deliver: (write: ServerWrite) => Promise<unknown> = sendWrite) {
  const cache = useQueryClient();
  return useServerWrite('fibre', {
    async send(write: ServerWrite) {
      const answer = await deliver({
        ...write,
        body: prepareAssignmentBody(write.path, write.method, write.body),
      });
      await storePlanAnswer(cache, answer);
      return answer;
    },
  });
}
