import type { QueryClient } from '@tanstack/react-query';
import { isAnswerLost } from './isAnswerLost.ts';
import { wasJoined } from './joinRunning.ts';
import { type LateRecord, lateRecords } from './lateRecords.ts';
import { readUserId } from './readUserId.ts';
import type { ServerWrite } from './serverWrite.ts';
import { findAfterLeaving, identify } from './settleWrite.ts';

/** Creates the note for a write that begins now, in case it fails and its screen can't show that. */
export function prepareFailureNote(cache: QueryClient): LateRecord {
  const { pathname, search } = window.location;
  return { userId: readUserId(cache), found: [], pages: [pathname + search] };
}

/**
 * Tells the user on every screen that a write has failed whose own screen is closed or no longer shows the failure. If
 * only the answer was lost, first searches for the write, and calls `onFound` instead if the server has stored it.
 */
export async function reportFailedWrite(
  cache: QueryClient,
  write: ServerWrite,
  error: unknown,
  note: LateRecord,
  onFound?: (answer: unknown) => unknown,
): Promise<void> {
  if (wasJoined(write)) return;
  const failure = { ...note, failed: identify(note.userId, write) };
  lateRecords.expect(failure);
  const answer = isAnswerLost(error) ? await findAfterLeaving(cache, write) : undefined;
  if (answer === undefined) lateRecords.confirm(failure);
  else await onFound?.(answer);
}
