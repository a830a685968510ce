import type { VaultKind } from '../offlineTypes.ts';
import { kindOfKey } from './sealRecord.ts';

export interface RecordSizes {
  /** A record was written with this size, or deleted: 0. */
  readonly note: (key: string, bytes: number) => void;
  /** A record was read with this size. What was noted for it meanwhile is newer. */
  readonly learn: (key: string, bytes: number) => void;
  readonly isKnown: (key: string) => boolean;
  readonly get: (key: string) => number;
  readonly sum: (kind: VaultKind) => number;
  readonly count: (kind: VaultKind) => number;
  /** Whether every record of the kind is known. */
  readonly isWhole: (kind: VaultKind) => boolean;
  /** Gives the way to say that all records of the kind were read since now. */
  readonly startLearning: (kind: VaultKind) => () => void;
  readonly forgetAll: () => void;
}

/** The size of each record, summed by kind, so that no write has to read the others to find out whether it fits. */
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
