/** What has arrived after something else was sent in its place. */
export interface LateRecord {
  readonly userId: string | undefined;
  readonly name: string | undefined;
  /** More than one where the same was sent again. */
  readonly found: readonly { readonly id: string }[];
  /** Where they are. */
  readonly pages: readonly string[];
}

let records: readonly LateRecord[] = [];
const listeners = new Set<() => void>();

function change(next: readonly LateRecord[]) {
  records = next;
  for (const listener of listeners) listener();
}

/** They are told on every screen, until their user has seen them. */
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
