import type { QueryClient } from '@tanstack/react-query';
import { ApiError } from './ApiError.ts';
import { type ServerWrite, sendWrite } from './serverWrite.ts';

/** The version that the server has taken last from this page, by record. */
const takenVersions = new WeakMap<QueryClient, Map<string, number>>();

/**
 * After a save, what is written next counts the version up before the record has been read anew. Where the server hasn't
 * raised it, as after a save that changed nothing, that is refused, and the version that it took last decides. Over a
 * colleague's change that is refused as well.
 */
export async function sendWithVersionRetry(cache: QueryClient, write: ServerWrite): Promise<unknown> {
  const { version, requestId } = write.body;
  if (typeof version !== 'number') return sendWrite(write);
  const taken = takenVersions.get(cache) ?? new Map<string, number>();
  takenVersions.set(cache, taken);
  const last = taken.get(write.versionOf);
  const send = async (sent: number) => {
    const answer = await sendWrite({ ...write, body: { ...write.body, version: sent } });
    taken.set(write.versionOf, sent);
    return answer;
  };
  try {
    return await send(version);
  } catch (error) {
    // The server may hold an id to what came with it first.
    const isCounted = last !== undefined && version === last + 1 && requestId === undefined;
    if (!isCounted || !(error instanceof ApiError) || error.code !== 'STALE_WRITE') throw error;
    return send(last);
  }
}
