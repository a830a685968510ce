import type { Page } from '@playwright/test';
import type { StartedServer } from '../../server/startServer.ts';
import { letPass, waitForResponses } from '../letPass.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

/** Resets the demo company to a state in which the write is possible, and lets the page notice that. */
export async function resetFor({ reset }: OnlineWrite, { store }: StartedServer, page: Page): Promise<void> {
  if (!reset) return;
  await waitForResponses(page);
  reset(store.records);
  // The page treats its data as fresh for half a minute.
  await letPass(page, 31_000);
}
