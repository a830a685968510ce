/**
 * Records of a creation that was stored late, after the user had sent it again or had sent another one in its
 * place.
 */
export interface LateRecord {
  readonly userId: string | undefined;
  readonly name: string | undefined;
  /** More than one if the same creation was stored several times. */
  readonly found: readonly { readonly id: string }[];
  /** For each found record, the page that shows it. */
  readonly pages: readonly string[];
}

let records: readonly LateRecord[] = [];
const listeners = new Set<() => void>();

function change(next: readonly LateRecord[]) {
  records = next;
  for (const listener of listeners) listener();
}

/** Shown on every screen until the user closes them (`LateRecords`). */
export const lateRecords = {
  list: () => records,
  add: (record: LateRecord) => change([...records, record]),
  remove: (record: LateRecord) => change(records.filter((one) => one !== record)),
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};
