import type { QueryClient } from '@tanstack/react-query';
import { wait } from '../platform/wait.ts';
import { holds, type Search } from './findWritten.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import { lateRecords } from './lateRecords.ts';
import { readUserId } from './readUserId.ts';
import type { ServerWrite } from './serverWrite.ts';

/**
 * What waited on the same line lands within seconds of what came through. A web server holds nothing for longer than two
 * minutes.
 */
const PAUSES_MS = [10_000, 110_000];

/**
 * After a creation that nobody knew the outcome of, the same or another one was sent: tells once both have arrived, behind
 * whatever screen shows. `next` is that other one, and is told apart by what was typed.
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
