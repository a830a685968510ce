import { listenTo } from '../../core/platform/listenTo.ts';
import { syncErrorCode } from '../offlineError.ts';
import type { OfflineLayer } from '../offlineTypes.ts';

export interface VaultReading<Value> {
  /** The user whose vault is open; empty if none is. */
  readonly userId: string;
  /** The result of the last successful read for this user. */
  readonly value?: Value;
  /** Whether the latest read failed. */
  readonly hasFailed: boolean;
  readonly errorCode?: string;
}

export interface VaultWatch {
  /** Reads immediately instead of batching changes. Resolves once the result has been shown. */
  readonly readNow: () => Promise<void>;
  readonly stop: () => void;
}

export const CLOSED_VAULT: VaultReading<never> = { userId: '', hasFailed: false };

const CHANGES = ['nrv:offline-change', 'nrv:offline-queue-updated', 'nrv:offline-lock'];
// Without a channel between windows, other windows' writes are only noticed when the user returns to this one.
const RETURNS = ['focus', 'visibilitychange'];
const BURST_MS = 100;
const REPEAT_MS = 3000;

/**
 * Reads the open vault now and shortly after every change. The delay batches changes, and lets the component that
 * made the change render first. An unchanged result isn't shown again; a failed read is retried.
 */
export function watchVault<Value>(
  layer: Pick<OfflineLayer, 'events' | 'getVaultUserId'>,
  read: () => Promise<Value>,
  show: (reading: VaultReading<Value>) => void,
): VaultWatch {
  let current: VaultReading<Value> = CLOSED_VAULT;
  let lastStarted = 0;
  let lastShown = 0;
  let isStopped = false;
  let burst: ReturnType<typeof setTimeout> | undefined;
  let repeat: ReturnType<typeof setTimeout> | undefined;

  async function load(): Promise<void> {
    lastStarted += 1;
    const number = lastStarted;
    clearTimeout(repeat);
    const userId = layer.getVaultUserId();
    if (userId === '') return showReading(number, CLOSED_VAULT);
    const reading = await read().then(
      (value) => ({ userId, value, hasFailed: false }),
      (error) => ({
        userId,
        value: current.userId === userId ? current.value : undefined,
        hasFailed: true,
        errorCode: syncErrorCode(error),
      }),
    );
    if (layer.getVaultUserId() === userId) showReading(number, reading);
    if (reading.hasFailed && number === lastStarted && !isStopped) {
      repeat = setTimeout(() => void load(), REPEAT_MS);
    }
  }

  function showReading(number: number, reading: VaultReading<Value>): void {
    if (isStopped || number < lastShown) return;
    lastShown = number;
    if (isSame(current, reading, 3)) return;
    current = reading;
    show(reading);
  }

  function noticeChange({ type }: Event): void {
    if (type === 'nrv:offline-lock') void load();
    else burst ??= setTimeout(endBurst, BURST_MS);
  }

  function endBurst(): void {
    burst = undefined;
    void load();
  }

  const stopListening = listenTo(layer.events, [...CHANGES, ...RETURNS], noticeChange);
  void load();
  return {
    readNow: load,
    stop: () => {
      stopListening();
      clearTimeout(burst);
      clearTimeout(repeat);
      isStopped = true;
    },
  };
}

/**
 * Compares members down to the given depth. Below it lies stored content, which keeps its reference until changed.
 */
function isSame(a: unknown, b: unknown, depth: number): boolean {
  if (Object.is(a, b)) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return depth > 0 && a.length === b.length && a.every((entry, at) => isSame(entry, b[at], depth - 1));
  }
  if (depth === 0 || typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false;
  const [left, right] = [Object.entries(a), new Map(Object.entries(b))];
  return (
    left.length === right.size &&
    left.every(([name, value]) => right.has(name) && isSame(value, right.get(name), depth - 1))
  );
}
