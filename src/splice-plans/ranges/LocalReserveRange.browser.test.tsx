import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { CableTube } from '../../core/contracts/cables.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { makeMuffePlan } from '../planFixtures.ts';
import { LocalReserveRange } from './LocalReserveRange.tsx';
import { numbersTo, planId, trunkId, tubeIdOf } from './rangeFixtures.ts';

it('reserves a range once even if the answer is lost', async () => {
  let reservedTo = 0;
  const tool = { projectId, planId, connectionId: trunkId, cables: [], pop: false };
  const { sent } = renderWithServer(<LocalReserveRange {...tool} version={1} />, (to) => {
    if (to.startsWith('POST')) {
      reservedTo = 3;
      return new Response('', { status: 502 });
    }
    if (!to.includes('/tubes')) return makeMuffePlan({ id: planId, version: 2 });
    const items = numbersTo(12).map((number) =>
      makeTube(number, number <= reservedTo ? 'RESERVE' : 'UNASSIGNED'),
    );
    return { items, total: items.length };
  });
  await page.getByText('Lokalen Reservebereich festlegen').click();
  const range = page.getByLabelText('Gruppenbereich');
  await range.fill('1–3');
  await page.getByRole('button', { name: 'Zuordnung prüfen' }).click();
  await expect.element(page.getByText('Bd / HK-Bd 3 → Reserve')).toBeVisible();
  const save = page.getByRole('button', { name: 'Ausgewählte Gruppen lokal reservieren' });
  await save.click();
  await expect.element(range).toHaveValue('');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  const tubeIds = [1, 2, 3].map((number) => tubeIdOf(trunkId, number));
  expect(sent.map(({ body }) => body)).toEqual([{ version: 1, tubeIds, note: null }]);
});

it('keeps a newly typed range while the outcome of the previous one is unknown', async () => {
  let reservedTo = 0;
  let isAway = false;
  const tool = { projectId, planId, connectionId: trunkId, cables: [], pop: false };
  const { sent } = renderWithServer(<LocalReserveRange {...tool} version={1} />, (to) => {
    if (to.startsWith('POST')) {
      reservedTo = 3;
      isAway = true;
    }
    if (isAway) throw new TypeError('Failed to fetch');
    if (!to.includes('/tubes')) return makeMuffePlan({ id: planId, version: 2 });
    const items = numbersTo(12).map((number) =>
      makeTube(number, number <= reservedTo ? 'RESERVE' : 'UNASSIGNED'),
    );
    return { items, total: items.length };
  });
  await page.getByText('Lokalen Reservebereich festlegen').click();
  const range = page.getByLabelText('Gruppenbereich');
  await range.fill('1–3');
  await page.getByRole('button', { name: 'Zuordnung prüfen' }).click();
  await page.getByRole('button', { name: 'Ausgewählte Gruppen lokal reservieren' }).click();
  await expect.element(page.getByRole('alert').first()).toBeVisible();
  await range.fill('5–6');
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(range).toHaveValue('5–6');
  expect(sent).toHaveLength(1);
});

function makeTube(number: number, allocation: CableTube['allocation']): CableTube {
  return {
    id: tubeIdOf(trunkId, number),
    connectionId: trunkId,
    number,
    rezizCount: 12,
    designation: null,
    origin: 'POP',
    allocation,
  };
}
