import { expect, onTestFinished, test, vi } from 'vitest';
import { createServerClient } from './createServerClient.ts';
import { fetchAuthSession } from './fetchAuthSession.ts';

test('learns over a slow connection that the session has ended, although the request is repeated', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((milliseconds) => {
    const abortion = new AbortController();
    setTimeout(() => abortion.abort(), milliseconds);
    return abortion.signal;
  });
  const fetch = vi.fn<typeof globalThis.fetch>(
    (_, init) =>
      new Promise((resolve, reject) => {
        setTimeout(() => resolve(Response.json({ code: 'UNAUTHORIZED' }, { status: 401 })), 7000);
        init?.signal?.addEventListener('abort', () => reject(new Error('Given up')));
      }),
  );
  const server = createServerClient({ origin: '', events: new EventTarget(), fetch });
  const refusal = expect(fetchAuthSession(server)).rejects.toMatchObject({ status: 401 });
  await vi.advanceTimersByTimeAsync(14_000);
  await refusal;
});
