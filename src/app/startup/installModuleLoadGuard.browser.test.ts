import { expect, test, vi } from 'vitest';
import { installModuleLoadGuard } from './installModuleLoadGuard.ts';

test('a module that can’t be fetched reloads the page once; the next failure reaches who asked', () => {
  sessionStorage.clear();
  const reload = vi.fn();
  let isOnline = false;
  installModuleLoadGuard({ network: { isOnline: () => isOnline }, reload });

  // Without a network the page itself couldn't be fetched either.
  expect(failToLoad().defaultPrevented).toBe(false);
  isOnline = true;
  expect(failToLoad().defaultPrevented).toBe(true);
  expect(failToLoad().defaultPrevented).toBe(false);
  expect(reload).toHaveBeenCalledOnce();
});

function failToLoad(): Event {
  const event = new Event('vite:preloadError', { cancelable: true });
  window.dispatchEvent(event);
  return event;
}
