import type { ServerWrite } from './serverWrite.ts';

/**
 * What became known of a write when its screen couldn't show it any more: records of a creation that was stored
 * late, after the user had sent it again or had sent another one in its place, or the failure of a write.
 */
export interface LateRecord {
  readonly userId: string | undefined;
  readonly name?: string | undefined;
  /** More than one if the same creation was stored several times. Empty if the write has failed. */
  readonly found: readonly { readonly id: string }[];
  /** For each found record, the page that shows it. After a failure, the page on which the write was started. */
  readonly pages: readonly string[];
  /** After the failure of a request: identifies the write. */
  readonly failed?: string;
  /** After a failure in a list: whether a write that began at this time corrects the failed write. */
  readonly isCorrectedBy?: (write: ServerWrite, begunAt: number) => boolean;
}

let records: readonly LateRecord[] = [];
const listeners = new Set<() => void>();
/** Failures that aren't shown yet, since their write is still being searched for. */
const unconfirmed = new Set<LateRecord>();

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
  add: (record: LateRecord) => change([...records, record]),
  /** Announces a failure whose write is searched for first. */
  expect: (failure: LateRecord) => unconfirmed.add(failure),
  /** Adds an announced failure, unless the same write has been stored in the meantime. */
  confirm(failure: LateRecord) {
    if (unconfirmed.delete(failure)) lateRecords.add(failure);
  },
  /** Removes everything that the same note tells. */
  remove: (record: LateRecord) => change(records.filter((one) => identifyNote(one) !== identifyNote(record))),
  /** Removes failures that no longer matter, including those that aren't shown yet. */
  removeFailures(isSettled: (failure: LateRecord) => boolean | undefined) {
    for (const failure of unconfirmed) if (isSettled(failure)) unconfirmed.delete(failure);
    const others = records.filter((record) => !isSettled(record));
    if (others.length < records.length) change(others);
  },
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};
