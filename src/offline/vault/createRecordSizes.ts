import type { VaultKind } from '../offlineTypes.ts';
import { kindOfKey } from './sealRecord.ts';

export interface RecordSizes {
  /** Stores the size of a record that was written; 0 if it was deleted. */
  readonly note: (key: string, bytes: number) => void;
  /** Stores the size of a record that was read. A size from `note` is newer and stays. */
  readonly learn: (key: string, bytes: number) => void;
  readonly isKnown: (key: string) => boolean;
  readonly get: (key: string) => number;
  readonly sum: (kind: VaultKind) => number;
  readonly count: (kind: VaultKind) => number;
  /** Whether the sizes of all records of the kind are known. */
  readonly isWhole: (kind: VaultKind) => boolean;
  /**
   * Call this before reading all records of a kind, and the returned function afterwards: it marks the kind as
   * whole, unless `forgetAll` was called in between.
   */
  readonly startLearning: (kind: VaultKind) => () => void;
  readonly forgetAll: () => void;
}

/** The size of each record, with totals by kind: budget checks then needn't read the records. */
export function createRecordSizes(): RecordSizes {
  const bytesByKey = new Map<string, number>();
  const totals = new Map<string, { bytes: number; count: number }>();
  let wholeKinds = new Set<VaultKind>();

  function note(key: string, bytes: number): void {
    const before = bytesByKey.get(key) ?? 0;
    bytesByKey.set(key, bytes);
    const kind = kindOfKey(key);
    const total = totals.get(kind) ?? { bytes: 0, count: 0 };
    total.bytes += bytes - before;
    total.count += Math.sign(bytes) - Math.sign(before);
    totals.set(kind, total);
  }

  return {
    note,
    learn: (key, bytes) => {
      if (!bytesByKey.has(key)) note(key, bytes);
    },
    isKnown: (key) => bytesByKey.has(key),
    get: (key) => bytesByKey.get(key) ?? 0,
    sum: (kind) => totals.get(kind)?.bytes ?? 0,
    count: (kind) => totals.get(kind)?.count ?? 0,
    isWhole: (kind) => wholeKinds.has(kind),
    startLearning: (kind) => {
      const kindsAtStart = wholeKinds;
      return () => kindsAtStart.add(kind);
    },
    forgetAll: () => {
      bytesByKey.clear();
      totals.clear();
      wholeKinds = new Set();
    },
  };
}
