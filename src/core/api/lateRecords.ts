import type { ApiPath } from './apiPath.ts';

/**
 * What became known of a write when its screen couldn't show it any more: records of a creation that was stored
 * late, after the user had sent it again or had sent another one in its place, or the failure of a write whose
 * screen the user had left.
 */
export interface LateRecord {
  readonly userId: string | undefined;
  readonly name?: string | undefined;
  /** More than one if the same creation was stored several times. Empty if the write has failed. */
  readonly found: readonly { readonly id: string }[];
  /** For each found record, the page that shows it. After a failure, the page on which the write was started. */
  readonly pages: readonly string[];
  /** After the failure of a request: its path, and the moment (`nextMoment`) at which it failed. */
  readonly failed?: { readonly path: ApiPath; readonly at: number };
}

let records: readonly LateRecord[] = [];
const listeners = new Set<() => void>();
/** The moment at which the last stored write was begun, by user and path. */
const lastSaves = new Map<string, number>();
let lastMoment = 0;

/** Returns a number that only grows, unlike the time of the device's clock. */
export function nextMoment(): number {
  lastMoment += 1;
  return lastMoment;
}

const keyOf = (userId: string | undefined, path: ApiPath) => `${userId} ${path}`;

/** Whether the user has saved again after a failure. */
function hasSavedSince({ userId, failed }: LateRecord): boolean {
  return failed !== undefined && (lastSaves.get(keyOf(userId, failed.path)) ?? 0) > failed.at;
}

function change(next: readonly LateRecord[]) {
  records = next;
  for (const listener of listeners) listener();
}

export function identifyNote({ userId, found, pages }: LateRecord): string {
  return [userId, ...pages, ...found.map(({ id }) => id)].join();
}

/** Shown on every screen until the user closes them (`LateRecords`). */
export const lateRecords = {
  list: () => records,
  add: (record: LateRecord) => change([...records, record].filter((one) => !hasSavedSince(one))),
  /** Removes everything that the same note tells. */
  remove: (record: LateRecord) => change(records.filter((one) => identifyNote(one) !== identifyNote(record))),
  /** Removes the failures of earlier writes to this path, since the user has saved again. */
  noteSaved(userId: string | undefined, path: ApiPath, begunAt: number) {
    lastSaves.set(keyOf(userId, path), begunAt);
    if (records.some(hasSavedSince)) change(records.filter((one) => !hasSavedSince(one)));
  },
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};
