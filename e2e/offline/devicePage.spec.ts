import type { Page } from '@playwright/test';
import { demoPassword } from '../../server/demo/demoPassword.ts';
import type { Crew } from './createCrew.ts';
import { expect, test } from './crewTest.ts';
import { listQueue } from './tabSteps.ts';

test('two tabs share a crew’s queue, even if one of them has no network', { tag: '@offline' }, async ({
  crew,
}) => {
  const first = await crew.openTab();
  await first.getByLabel('Password').fill(demoPassword);
  await first.getByRole('button', { name: 'Sign in', exact: true }).click();
  await first.getByRole('button', { name: 'Take along' }).click();
  await choose(first, 'END_CAPS', 'true');
  await first.getByRole('button', { name: 'Photograph' }).click();
  await expect(first.getByRole('cell', { name: 'PENDING' })).toHaveCount(2);

  const second = await crew.openTab();
  await second.getByRole('button', { name: 'Go on without signing in' }).click();
  await cutOff(crew, second);
  await choose(second, 'END_CAPS', 'false');
  await second.getByRole('button', { name: 'Deliver everything' }).click();
  await expect(second.getByRole('status')).toContainText('OFFLINE_NO_NETWORK');
  await first.getByRole('button', { name: 'Deliver everything' }).click();
  for (const tab of [first, second]) {
    await expect(tab.getByRole('cell', { name: 'SYNCED' })).toHaveCount(3);
  }

  for (const item of await listQueue(first)) crew.entered.set(item.wire.operationId, item);
  await second.getByRole('button', { name: 'Sign out' }).click();
  for (const tab of [first, second]) await expect(tab.getByText('Nobody at work')).toBeVisible();
});

async function choose(tab: Page, entry: string, value: string): Promise<void> {
  await tab.getByLabel('Object').selectOption({ label: 'KVz 1' });
  await tab.getByLabel(entry).selectOption(value);
}

/** Takes only this tab offline. */
async function cutOff({ context }: Crew, tab: Page): Promise<void> {
  const session = await context.newCDPSession(tab);
  const nothing = { offline: true, latency: 0, downloadThroughput: 0, uploadThroughput: 0 };
  await session.send('Network.emulateNetworkConditions', nothing);
}
