import type { QueryClient } from '@tanstack/react-query';
import { wait } from '../platform/wait.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import { wasJoined } from './joinRunning.ts';
import { type LateRecord, lateRecords } from './lateRecords.ts';
import { readUserId } from './readUserId.ts';
import type { ServerWrite } from './serverWrite.ts';
import { findAfterLeaving, forgetFound, identify } from './settleWrite.ts';

/** The delay before the note about a lost change in a list, so that a short outage causes none. */
const LIST_NOTE_DELAY_MS = 22_000;

/** Creates the note for a write that begins now, in case it fails and its screen can't show that. */
export function prepareFailureNote(cache: QueryClient): LateRecord {
  const { pathname, search } = window.location;
  return { userId: readUserId(cache), found: [], pages: [pathname + search] };
}

/**
 * Tells the user on every screen that a write has failed whose own screen is closed. If only the answer was lost,
 * first searches for the write, and calls `onFound` instead if the server has stored it.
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

/**
 * Tells the user on every screen that a change in a list has failed, once the list no longer shows the failure. If
 * only the answer was lost, the list itself keeps searching for the change. The note disappears when it is found.
 */
export async function reportFailureInList(
  cache: QueryClient,
  write: ServerWrite,
  error: unknown,
  note: LateRecord,
): Promise<void> {
  const failure = { ...note, failed: identify(note.userId, write) };
  lateRecords.expect(failure);
  if (isAnswerLost(error)) await wait(LIST_NOTE_DELAY_MS);
  else if (await isMade(cache, write).catch(() => false)) forgetFound(cache, write);
  lateRecords.confirm(failure);
}

/** Whether the record contains a refused change all the same, for example because a colleague has made it. */
async function isMade(cache: QueryClient, write: ServerWrite): Promise<boolean> {
  if (write.outcome === 'repeatable') return false;
  const search = await write.outcome(cache, write);
  return (await search?.()) !== undefined;
}
