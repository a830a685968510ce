import { useQueryClient } from '@tanstack/react-query';
import { searchChange } from '../../../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../../../core/api/serverWrite.ts';
import type { Post } from '../../../core/api/settleWrite.ts';
import type { MuffeCableWork, MuffeCableWorkInput } from '../../../core/contracts/muffe.ts';
import { useOptimisticChoice } from '../../../editing/writing/useOptimisticChoice.ts';
import { useServerWrite } from '../../../editing/writing/useServerWrite.ts';
import { muffeWorksQuery } from '../useMuffeWorks.ts';
import { directionPath } from './directionPath.ts';

export type DirectionFlag = 'prepared' | 'spliced' | 'cableLabelInstalled';

/**
 * Saves the checkboxes of a direction, one at a time. A change is shown immediately, until the direction has been
 * refetched.
 */
export function useDirectionTicks(work: MuffeCableWork, page: number) {
  const cache = useQueryClient();
  const write = useServerWrite('closure', { send: sendWithCurrentVersion, isList: true });
  const list = muffeWorksQuery({ projectId: work.projectId, id: work.muffeId }, page);
  const sent = useOptimisticChoice<Partial<Record<DirectionFlag, boolean>>>(write, work.version);

  /**
   * Reads the latest version first: a save at the cable also increments the version of the direction, and the
   * refetch after that save may still be in flight.
   */
  async function sendWithCurrentVersion(tick: ServerWrite, post: Post) {
    const { items } = await cache.fetchQuery({ ...list, networkMode: 'always' });
    const { version } = findDirection(items) ?? work;
    return post({ ...tick, body: { ...tick.body, version } });
  }

  const findDirection = (items: readonly MuffeCableWork[]) => items.find(({ id }) => id === work.id);

  function tick(flag: DirectionFlag, isDone: boolean) {
    sent.remember({ ...sent.choice, [flag]: isDone });
    const change: Partial<Record<DirectionFlag, boolean>> = { [flag]: isDone };
    const body = { ...change, version: sent.version };
    const outcome = searchChange(list, ({ items }) => findDirection(items));
    write.mutate(serverWrite<MuffeCableWorkInput>('PATCH', directionPath(work), body, outcome));
  }

  return {
    isTicked: (flag: DirectionFlag) => sent.choice?.[flag] ?? work[flag],
    tick,
    isBusy: write.isPending,
    error: write.error,
  };
}
