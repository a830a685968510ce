import { flushSync } from 'react-dom';
import { nextPaint } from '../platform/nextPaint.ts';

/**
 * Renders a change immediately and resolves when it has been painted, so that slower consequences can wait for
 * that.
 */
export async function flushAndPaint(change: () => void): Promise<void> {
  flushSync(change);
  await nextPaint();
}
