import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type VaultReading, watchVault } from './watchVault.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** A vault whose reads are answered by the test. */
function openVault(userId = 'ann') {
  const events = new EventTarget();
  const answers: { give: (value: string[]) => void; fail: () => void }[] = [];
  const shown: VaultReading<string[]>[] = [];
  const vault = { userId };
  const raise = (type = 'nrv:offline-change') => events.dispatchEvent(new Event(type));
  const { readNow, stop } = watchVault(
    { events, getVaultUserId: () => vault.userId },
    () =>
      new Promise<string[]>((give, refuse) => {
        answers.push({ give, fail: () => refuse(new Error('OFFLINE_SCHEMA_BLOCKED')) });
      }),
    (reading) => shown.push(reading),
  );
  return {
    vault,
    answers,
    shown,
    readNow,
    stop,
    raise,
    /** Announces a change and waits until the vault is being read. */
    change: async () => {
      raise();
      await vi.advanceTimersByTimeAsync(100);
    },
    answer: async (index: number, value: string[]) => {
      answers[index]?.give(value);
      await vi.advanceTimersByTimeAsync(0);
    },
  };
}

test('batches frequent changes into single reads, without waiting for a pause', async () => {
  const { raise, answers } = openVault();
  for (let change = 0; change < 20; change += 1) {
    raise(change % 2 === 0 ? 'nrv:offline-change' : 'nrv:offline-queue-updated');
    await vi.advanceTimersByTimeAsync(20);
  }
  expect(answers).toHaveLength(1 + 4);
  await vi.advanceTimersByTimeAsync(1000);
  expect(answers).toHaveLength(1 + 4);
});

test('readNow doesn’t wait for the batched read', async () => {
  const { raise, readNow, answer, shown } = openVault();
  raise();
  const reading = readNow();
  await answer(1, ['ticked']);
  await reading;
  expect(shown).toEqual([{ userId: 'ann', value: ['ticked'], hasFailed: false }]);
});

test('an older result never replaces a newer one, and an unchanged result is shown only once', async () => {
  const { change, answer, shown } = openVault();
  await change();
  await answer(1, ['new']);
  await answer(0, ['old']);
  expect(shown).toEqual([{ userId: 'ann', value: ['new'], hasFailed: false }]);
  await change();
  await answer(2, ['new']);
  expect(shown).toHaveLength(1);
});

test('shows a lock immediately, and drops the result of a read in progress', async () => {
  const { vault, change, raise, answer, shown } = openVault();
  await answer(0, ['work']);
  await change();
  vault.userId = '';
  raise('nrv:offline-lock');
  expect(shown.at(-1)).toMatchObject({ userId: '' });
  await answer(1, ['late']);
  vault.userId = 'ben';
  await answer(1, ['late']);
  expect(shown).toHaveLength(2);
});

test('a failed read keeps the last value, but only for the same user', async () => {
  const { vault, change, answer, answers, shown } = openVault();
  await answer(0, ['work']);
  await change();
  answers[1]?.fail();
  await vi.advanceTimersByTimeAsync(0);
  const failure = { hasFailed: true, errorCode: 'OFFLINE_SCHEMA_BLOCKED' };
  expect(shown.at(-1)).toEqual({ userId: 'ann', value: ['work'], ...failure });
  vault.userId = 'ben';
  await change();
  answers[2]?.fail();
  await vi.advanceTimersByTimeAsync(0);
  expect(shown.at(-1)).toEqual({ userId: 'ben', value: undefined, ...failure });
});

test('a failed read is retried, but not after stop', async () => {
  const { stop, answer, answers, shown } = openVault();
  answers[0]?.fail();
  await vi.advanceTimersByTimeAsync(3000);
  await answer(1, ['work']);
  expect(shown.at(-1)).toEqual({ userId: 'ann', value: ['work'], hasFailed: false });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(answers).toHaveLength(2);

  const ended = openVault();
  ended.answers[0]?.fail();
  await vi.advanceTimersByTimeAsync(0);
  ended.stop();
  stop();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(ended.answers).toHaveLength(1);
});

test('shows nothing after stop', async () => {
  const { stop, raise, answer, answers, shown } = openVault();
  stop();
  raise();
  await answer(0, ['late']);
  expect(answers).toHaveLength(1);
  expect(shown).toEqual([]);
});
