import { listenTo } from '../../core/platform/listenTo.ts';
import { syncErrorCode } from '../offlineError.ts';
import type { OfflineLayer } from '../offlineTypes.ts';

/** What was read of the open vault. */
export interface VaultReading<Value> {
  /** Whose vault it is; empty while none is open. */
  readonly userId: string;
  /** The last good reading of this user's vault. */
  readonly value?: Value;
  /** The latest attempt failed. */
  readonly hasFailed: boolean;
  /** Why it did. */
  readonly errorCode?: string;
}

export interface VaultWatch {
  /** Reads at once, whatever burst of changes is going on. Done when the reading has been shown. */
  readonly readNow: () => Promise<void>;
  readonly stop: () => void;
}

export const CLOSED_VAULT: VaultReading<never> = { userId: '', hasFailed: false };

const CHANGES = ['nrv:offline-change', 'nrv:offline-queue-updated', 'nrv:offline-lock'];
// Where windows can't talk to each other, another one's writes show on return.
const RETURNS = ['focus', 'visibilitychange'];
const BURST_MS = 100;
const REPEAT_MS = 3000;

/**
 * Reads the open vault now and shortly after every change, all changes of that moment in one go: whoever has just
 * written something draws it first. A reading that says nothing new isn't shown again; one that failed is repeated.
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

/** Compares members down to the given depth; what lies deeper is stored content, the same object while unchanged. */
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
