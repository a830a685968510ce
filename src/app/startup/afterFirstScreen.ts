import { idleTime } from '../../core/platform/idleTime.ts';
import { nextPaint } from '../../core/platform/nextPaint.ts';

/** Resolves when the first screen has been painted and the page is idle, so that preloading doesn't delay it. */
export async function afterFirstScreen(firstCheck: Promise<void>): Promise<void> {
  await firstCheck;
  await nextPaint();
  await idleTime();
}
