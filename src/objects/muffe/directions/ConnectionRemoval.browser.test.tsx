import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { showWithServer } from '../../../core/ui/showWithServer.tsx';
import { ConnectionRemoval } from './ConnectionRemoval.tsx';

const work = {
  projectId: 'p',
  connectionId: 'c',
  connection: { id: 'c', type: 'MUFFE_TO_KVZ', lineIdentifier: 'VK 1', version: 3 },
  target: { id: 'k', type: 'KVZ', label: 'KVz 1', address: 'Lindenallee 1' },
} as const;

it.each([
  [
    'is refused while an approved plan has the cable',
    { blockedByApprovedPlan: true },
    0,
    /freigegebenen Plan/,
  ],
  ['warns of the work that would be lost', { hasCompletedWork: true }, 1, /bereits Arbeiten erfasst/],
])('the removal of a connection %s', async (_what, answer, dialogs, text) => {
  showWithServer(<ConnectionRemoval work={work} />, () => ({
    blockedByApprovedPlan: false,
    hasCompletedWork: false,
    ...answer,
  }));
  await page.getByRole('button').click();
  await expect.element(page.getByText(text).first()).toBeVisible();
  expect(page.getByRole('dialog').elements()).toHaveLength(dialogs);
});
