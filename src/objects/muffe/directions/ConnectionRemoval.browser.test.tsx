import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../../core/ui/renderWithServer.tsx';
import { makeCable } from '../../../editing/editingFixtures.ts';
import { ConnectionRemoval } from './ConnectionRemoval.tsx';

const work = {
  projectId: 'p',
  muffeId: 'm',
  connectionId: 'c',
  physicalCable: null,
  connection: { id: 'c', type: 'MUFFE_TO_KVZ', lineIdentifier: 'VK 1', version: 3 },
  target: { id: 'k', type: 'KVZ', label: 'KVz 1', address: 'Lindenallee 1' },
} as const;

it.each([
  [
    'is refused while an approved plan contains the cable',
    { blockedByApprovedPlan: true },
    0,
    /freigegebenen Plan/,
  ],
  ['warns of the work that would be lost', { hasCompletedWork: true }, 1, /bereits Arbeiten erfasst/],
])('the removal of a connection %s', async (_what, answer, dialogs, text) => {
  renderWithServer(<ConnectionRemoval work={work} />, () => ({
    blockedByApprovedPlan: false,
    hasCompletedWork: false,
    ...answer,
  }));
  await page.getByRole('button').click();
  await expect.element(page.getByText(text).first()).toBeVisible();
  expect(page.getByRole('dialog').elements()).toHaveLength(dialogs);
});

it.each([
  ['its designation and its mark', {}, 'Verbindung HK-12A07 · Kabel cccc zu KVz 1'],
  ['its mark if it has no designation', { cableDesignation: null }, 'Verbindung Kabel cccc zu KVz 1'],
])('before a removal, names a cable without a line identifier by %s', async (_what, fields, text) => {
  const unnamed = { lineIdentifier: '7f390000-0000-4000-8000-000000000000', ...fields };
  const physicalCable = makeCable(unnamed);
  const twin = makeCable({
    id: crypto.randomUUID(),
    lineIdentifier: crypto.randomUUID(),
    cableDesignation: null,
  });
  const connection = { ...work.connection, lineIdentifier: physicalCable.lineIdentifier };
  renderWithServer(<ConnectionRemoval work={{ ...work, connection, physicalCable }} />, (to) =>
    to.includes('/cables')
      ? { items: [physicalCable, twin], total: 2, page: 1, pageSize: 25 }
      : { blockedByApprovedPlan: false, hasCompletedWork: false },
  );
  await page.getByRole('button').click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent(text);
});
