import { expect, test, vi } from 'vitest';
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

function failToLoad(): Event {
  const event = new Event('vite:preloadError', { cancelable: true });
  window.dispatchEvent(event);
  return event;
}
