import type { QueryClient } from '@tanstack/react-query';
import { wait } from '../platform/wait.ts';
import { holds, type Search } from './findWritten.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import { lateRecords } from './lateRecords.ts';
import { readUserId } from './readUserId.ts';
import type { ServerWrite } from './serverWrite.ts';

/**
 * The delays before the two checks. A request that was held up on the same connection arrives within seconds of a
 * successful one. Web servers drop pending requests after two minutes, so nothing arrives later.
 */
const PAUSES_MS = [10_000, 110_000];

/**
 * For a lost creation that was sent again, or replaced by `next`: checks in the background whether the server has
 * stored the creation a second time, or beside `next`. If so, adds it to `lateRecords`.
 */
export async function watchForLate(
  cache: QueryClient,
  { body, createdName: name, pageOf }: ServerWrite,
  search: Search | undefined,
  next?: ServerWrite,
): Promise<void> {
  const userId = readUserId(cache);
  if (!search?.findAll || !pageOf) return;
  const isMeant = (row: object) => !next || (holds(row, body) && !holds(row, next.body));
  const pauses = [...PAUSES_MS];
  while (pauses.length > 0) {
    await wait(pauses[0] ?? 0);
    if (readUserId(cache) !== userId) return;
    try {
      const found = (await search.findAll()).filter(isMeant);
      if (found.length > (next ? 0 : 1))
        return lateRecords.add({ userId, name, found, pages: found.map(pageOf) });
      pauses.shift();
    } catch (error) {
      if (!isAnswerLost(error)) return;
    }
  }
}
