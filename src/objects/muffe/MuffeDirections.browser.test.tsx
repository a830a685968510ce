import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { lateRecords } from '../../core/api/lateRecords.ts';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { GuardForTest } from '../../editing/forms/GuardForTest.tsx';
import { CREW } from '../../offline/testing/createTestServer.ts';
import { MuffeDirections } from './MuffeDirections.tsx';

const idOf = (number: number) => `bbbbbbbb-0000-4000-8000-${String(number).padStart(12, '0')}`;

it('keeps the page of directions while the user looks at an object', async () => {
  const read = { projectId, id: idOf(99), workCount: 26, connectionsConfirmed: false };
  const muffe = read as MuffeDetail; // The list reads no other members.
  const directions = <MuffeDirections muffe={muffe} user={CREW} />;
  const { show } = renderWithServer(directions, (to) => {
    const works = to.includes('/works') ? [makeDirection(to.endsWith('?page=2') ? 26 : 1)] : [];
    return { items: works, total: works.length && 26, page: 1, pageSize: 25 };
  });
  const last = page.getByRole('link', { name: 'KVz 26' });
  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect.element(last).toBeVisible();
  show(<p>An object</p>);
  await expect.element(page.getByText('An object')).toBeVisible();
  show(directions);
  await expect.element(last).toBeVisible();
});

it('removes a connection from the list although its line was being renamed', async () => {
  const works = [makeDirection(1)];
  const muffe = { projectId, id: idOf(99), workCount: 1, connectionsConfirmed: false } as MuffeDetail;
  renderWithServer(
    <GuardForTest>
      <MuffeDirections muffe={muffe} user={{ ...CREW, role: 'ADMIN' }} />
    </GuardForTest>,
    (to) => {
      if (to.endsWith('/deletion-preview')) return { blockedByApprovedPlan: false, hasCompletedWork: false };
      if (to.startsWith('DELETE')) return works.pop();
      const items = to.includes('/works') ? works : [];
      return { items, total: items.length, page: 1, pageSize: 25 };
    },
  );
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  await button(/^Mehr/).click();
  await button('Leitungskennzeichnung ändern').click();
  await page.getByRole('textbox', { name: 'Leitungskennzeichnung' }).fill('VK 9');
  await button('Verbindung entfernen').click();
  await button('Bestätigen').click();
  await expect.element(page.getByRole('link', { name: 'KVz 1' })).not.toBeInTheDocument();
});

it('shows a saved checkbox as checked after another was refused, even if the directions can’t be refetched', async () => {
  const answers = [() => Response.json({ code: 'STALE_WRITE' }, { status: 409 }), () => ({})];
  const direction = makeDirection(1);
  const muffe = { projectId, id: idOf(99), workCount: 1, connectionsConfirmed: false } as MuffeDetail;
  renderWithServer(<MuffeDirections muffe={muffe} user={CREW} />, (to) => {
    if (to.startsWith('PATCH')) return answers.shift()?.();
    if (answers.length === 0) return new Response('', { status: 503 });
    const works = to.includes('/works') ? [direction] : [];
    return { items: works, total: works.length, page: 1, pageSize: 25 };
  });
  await page.getByRole('checkbox', { name: /^Vorbereitung/ }).click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  const label = page.getByRole('checkbox', { name: /angebracht$/ });
  await label.click();
  await expect.element(label).not.toHaveAttribute('aria-disabled');
  await expect.element(label).toBeChecked();
});

it('finds a lost change of a direction although another checkbox was changed since', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const direction = makeDirection(1);
  const muffe = { projectId, id: idOf(99), workCount: 1, connectionsConfirmed: false } as MuffeDetail;
  let isAway = false;
  const { sent } = renderWithServer(<MuffeDirections muffe={muffe} user={CREW} />, (to) => {
    if (to.startsWith('PATCH') && !isAway) {
      Object.assign(direction, sent.at(-1)?.body, { version: direction.version + 1 });
      isAway = sent.length === 1;
    }
    if (isAway) throw new TypeError('Failed to fetch');
    const works = to.includes('/works') ? [direction] : [];
    return { items: works, total: works.length, page: 1, pageSize: 25 };
  });
  await page.getByRole('checkbox', { name: /^Vorbereitung/ }).click();
  await expect.element(page.getByRole('listitem').getByRole('alert')).toBeVisible();
  isAway = false;
  await page.getByRole('checkbox', { name: /angebracht$/ }).click();
  await expect.poll(() => direction.cableLabelInstalled).toBe(true);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(lateRecords.list()).toEqual([]);
});

function makeDirection(number: number) {
  const id = idOf(number);
  return {
    ...{ id, projectId, muffeId: idOf(99), connectionId: id, version: 1 },
    ...{ prepared: false, spliced: false, legacySpliced: false, splicingSource: 'PLAN' },
    ...{ localEndSide: 'A', cableLabelInstalled: false, createdAt: '', updatedAt: '' },
    connection: { id, type: 'MUFFE_TO_KVZ', lineIdentifier: `VK ${number}`, version: 1 },
    target: { id, type: 'KVZ', label: `KVz ${number}`, address: 'Lindenallee' },
    issues: [],
  };
}
