import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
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

it('shows that a checkbox of a direction was refused until it is checked again, whatever else is saved there', async () => {
  const direction = makeDirection(1);
  const answers = [Response.json({ code: 'FORBIDDEN' }, { status: 403 }), {}, {}];
  const muffe = { projectId, id: idOf(99), workCount: 1, connectionsConfirmed: false } as MuffeDetail;
  renderWithServer(<MuffeDirections muffe={muffe} user={CREW} />, (to) => {
    if (to.startsWith('PATCH')) return answers.shift();
    const works = to.includes('/works') ? [direction] : [];
    return { items: works, total: works.length, page: 1, pageSize: 25 };
  });
  const alert = page.getByRole('alert');
  async function check(label: RegExp) {
    const box = page.getByRole('checkbox', { name: label });
    await box.click();
    await expect.element(box).not.toHaveAttribute('aria-disabled');
  }
  await check(/^Vorbereitung/);
  await expect.element(alert).toBeVisible();
  await check(/angebracht$/);
  await expect.element(alert).toBeVisible();
  await check(/^Vorbereitung/);
  await expect.element(alert).not.toBeInTheDocument();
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
