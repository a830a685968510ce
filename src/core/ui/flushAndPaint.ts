import { flushSync } from 'react-dom';
import { nextPaint } from '../platform/nextPaint.ts';

/** Brings a change onto the glass before anything else: what follows from it waits for the frame that shows it. */
export async function flushAndPaint(change: () => void): Promise<void> {
  flushSync(change);
  await nextPaint();
}
