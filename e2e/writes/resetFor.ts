import type { Page } from '@playwright/test';
import type { StartedServer } from '../../server/startServer.ts';
import { waitForResponses } from '../openScreen.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

/** Puts the demo company back to where the write can be done, and lets the device find that out. */
export async function resetFor({ reset }: OnlineWrite, { store }: StartedServer, page: Page): Promise<void> {
  if (!reset) return;
  await waitForResponses(page);
  reset(store.records);
  // What the page still knows counts as fresh for half a minute.
  await page.clock.fastForward(31_000);
}
