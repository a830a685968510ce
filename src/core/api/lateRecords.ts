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
}

let records: readonly LateRecord[] = [];
const listeners = new Set<() => void>();

function change(next: readonly LateRecord[]) {
  records = next;
  for (const listener of listeners) listener();
}

/** Several failures on one page make one note. */
export function identifyNote({ userId, found, pages }: LateRecord): string {
  return [userId, ...pages, ...found.map(({ id }) => id)].join();
}

/** Shown on every screen until the user closes them (`LateRecords`). */
export const lateRecords = {
  list: () => records,
  add: (record: LateRecord) =>
    change([...records.filter((one) => identifyNote(one) !== identifyNote(record)), record]),
  remove: (record: LateRecord) => change(records.filter((one) => one !== record)),
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};
