import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { FieldMessages } from './FieldMessages.tsx';

afterEach(() => void vi.useRealTimers());

test.each([
  ['at an object', true, 0],
  ['on the device screen', false, 1],
])('removes a success message %s by itself: %s', async (_, isPassing, left) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const news = page.getByText('Arbeitspaket vollständig lokal gespeichert');
  renderForTest(
    <FieldMessages
      result={{ successKey: 'offlineField.downloaded' }}
      isAtObject={isPassing}
      isPassing={isPassing}
      isDelivered
    />,
  );
  await expect.element(news).toBeInTheDocument();
  await vi.advanceTimersByTimeAsync(2_900);
  expect(news.elements()).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(200);
  await expect.poll(() => news.elements()).toHaveLength(left);
});
