import type { QueryClient } from '@tanstack/react-query';
import { ApiError } from './ApiError.ts';
import { type ServerWrite, sendWrite } from './serverWrite.ts';

/** The last version that the server accepted from this page, by record. */
const takenVersions = new WeakMap<QueryClient, Map<string, number>>();

/**
 * Sends a write. Its version assumes that the user's previous save has incremented the record's version. If that
 * save changed nothing, the server refuses the write, which is then sent again with the last accepted version. If a
 * colleague has changed the record, the server refuses that version, too.
 */
export async function sendWithVersionRetry(cache: QueryClient, write: ServerWrite): Promise<unknown> {
  const { version, requestId } = write.body;
  if (typeof version !== 'number') return sendWrite(write);
  const last = takenVersions.get(cache)?.get(write.versionOf);
  const send = async (sent: number) => {
    const next = { ...write, body: { ...write.body, version: sent } };
    const answer = await sendWrite(next);
    noteTaken(cache, next);
    return answer;
  };
  try {
    return await send(version);
  } catch (error) {
    // A write with a request id isn't sent again: the server may have tied the id to the first version.
    const isCounted = last !== undefined && version === last + 1 && requestId === undefined;
    if (!isCounted || !(error instanceof ApiError) || error.code !== 'STALE_WRITE') throw error;
    return send(last);
  }
}

/** Remembers the version of a write that the server has accepted. */
export function noteTaken(cache: QueryClient, { versionOf, body: { version } }: ServerWrite): void {
  if (typeof version !== 'number') return;
  const taken = takenVersions.get(cache) ?? new Map<string, number>();
  takenVersions.set(cache, taken.set(versionOf, version));
}

/** Returns the write with at least the version that the record has after `earlier`, the user's last save of it. */
export function continueFrom(cache: QueryClient, earlier: ServerWrite, write: ServerWrite): ServerWrite {
  const { version } = write.body;
  if (typeof version !== 'number') return write;
  const taken = takenVersions.get(cache)?.get(write.versionOf) ?? 0;
  const last = Math.max(taken, Number(earlier.body.version));
  return { ...write, body: { ...write.body, version: Math.max(last + 1, version) } };
}
