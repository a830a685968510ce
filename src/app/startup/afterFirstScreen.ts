import { idleTime } from '../../core/platform/idleTime.ts';
import { nextPaint } from '../../core/platform/nextPaint.ts';

/** When what only makes the next steps quicker may begin: the first screen is on the glass, and the page has time. */
export async function afterFirstScreen(firstCheck: Promise<void>): Promise<void> {
  await firstCheck;
  await nextPaint();
  await idleTime();
}
