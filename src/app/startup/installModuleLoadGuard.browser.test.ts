import { expect, test, vi } from 'vitest';
import { wait } from '../../core/platform/wait.ts';
import { installModuleLoadGuard } from './installModuleLoadGuard.ts';

test('reloads the page once if a module can’t be loaded, and leaves the next failure to the caller', () => {
  sessionStorage.clear();
  const reload = vi.fn();
  let isOnline = false;
  installModuleLoadGuard({ network: { isOnline: () => isOnline }, reload });

  // Without a network, the page couldn't be reloaded either.
  expect(failToLoad().defaultPrevented).toBe(false);
  isOnline = true;
  expect(failToLoad().defaultPrevented).toBe(true);
  expect(failToLoad().defaultPrevented).toBe(false);
  expect(reload).toHaveBeenCalledOnce();
});

test('doesn’t reload the page while the user is leaving it, but does again if the user has stayed', async () => {
  sessionStorage.clear();
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  installModuleLoadGuard({ network: { isOnline: () => true }, reload: vi.fn() });

  window.dispatchEvent(new Event('beforeunload'));
  expect(failToLoad().defaultPrevented).toBe(false);
  now = 300_000; // The browser has asked the user whether to leave, and the user took long to answer.
  await wait(0);
  expect(failToLoad().defaultPrevented).toBe(false);
  now += 60_000;
  expect(failToLoad().defaultPrevented).toBe(true);
});

function failToLoad(): Event {
  const event = new Event('vite:preloadError', { cancelable: true });
  window.dispatchEvent(event);
  return event;
}
