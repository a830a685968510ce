import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { EvsRangeMapper } from './EvsRangeMapper.tsx';
import { makeContext, makeContextCable, numbersTo, planId, trunkId, tubeIdOf } from './rangeFixtures.ts';

const popId = 'dddddddd-0000-4000-8000-000000000001';
const evsId = 'dddddddd-0000-4000-8000-000000000002';
const cassetteId = 'dddddddd-0000-4000-8000-000000000003';
const positionId = 'dddddddd-0000-4000-8000-000000000004';
const trunk = makeContextCable(
  trunkId,
  'HK 1',
  numbersTo(60).filter((number) => number > 10),
);

it('places a tube exactly once, and only after the occupancy of the EVS has been confirmed', async () => {
  let occupancyConfirmedAt: string | null = null;
  const read: string[] = [];
  let isLost = true;
  const others = Promise.withResolvers<void>();
  const { sent } = renderWithServer(
    <EvsRangeMapper projectId={projectId} popId={popId} planId={planId} version={4} cables={[]} />,
    async (to) => {
      if (to.includes('/confirm-occupancy')) {
        occupancyConfirmedAt = '2026-12-23T10:00:00Z';
        return {};
      }
      if (to.startsWith('POST')) {
        const answer = isLost ? new Response('', { status: 502 }) : Response.json({});
        isLost = false;
        return answer;
      }
      read.push(to);
      if (occupancyConfirmedAt && !to.includes('/planning/evs')) await others.promise;
      if (to.includes('/context/')) return makeContext([[trunk, 'INCOMING']]);
      if (to.includes('/planning/evs')) return listEvs(occupancyConfirmedAt);
      if (to.includes('/assignments')) return { items: [], total: 0 };
      const shown = Number(new URL(to.slice(4), location.href).searchParams.get('page'));
      const items = trunk.tubes.slice((shown - 1) * 25, shown * 25).map((tube) => ({
        ...tube,
        connectionId: trunkId,
        designation: null,
        origin: 'POP',
        allocation: 'UNASSIGNED',
      }));
      return { items, total: trunk.tubes.length, page: shown, pageSize: 25 };
    },
  );
  const check = page.getByRole('button', { name: 'Zuordnung prüfen' });
  await page.getByText('HK-Bd auf EVS verteilen').click();
  await page.getByLabelText('Physisches Kabel').selectOptions('HK 1');
  await page.getByLabelText('HK-Bd des Eingangskabels').fill('35');
  await check.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Tatsächliche EVS-Belegung zuerst prüfen.');
  expect(read.filter((to) => to.includes('/tubes'))).toEqual([
    `GET /api/projects/${projectId}/pop-splice-plans/${planId}/tubes?connectionId=${trunkId}&page=1`,
  ]);

  const confirm = page.getByRole('button', { name: 'Tatsächliche EVS-Belegung geprüft und bestätigt' });
  await page.getByLabelText('Prüfkommentar / Begründung').fill('Vor Ort gesehen');
  await expect.element(confirm).toBeDisabled();
  await page.getByRole('checkbox').click();
  await confirm.click();
  // The error disappears with the refetched EVS, even if other data takes longer.
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  others.resolve();

  await check.click();
  await expect.element(page.getByText('HK-Bd 35 → EVS 1 · Kassette 2 · B · 13–24')).toBeVisible();
  const save = page.getByRole('button', { name: 'Bestätigte Zuordnung als Entwurf speichern' });
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await save.click();
  await expect.element(page.getByRole('status')).toHaveTextContent('Änderungen gespeichert.');
  const [confirmation, placement, repeated] = sent.map(({ body }) => body);
  expect(confirmation).toEqual({ version: 7, confirmed: true, reason: 'Vor Ort gesehen' });
  expect(placement).toMatchObject({
    version: 4,
    deriveDependencies: true,
    expectedEvsVersions: [{ evsId, version: 8 }],
    assignments: [{ sourceTubeId: tubeIdOf(trunkId, 35), evsId, cassetteId, positionId }],
  });
  expect(repeated).toEqual(placement);
});

/** The server's search for number 1 also finds other numbers that begin with 1. */
function listEvs(occupancyConfirmedAt: string | null) {
  const place = { id: positionId, cassetteId, cassetteNumber: 2, code: 'B', cassetteRezizRange: [13, 24] };
  const evs = { popId, pop: { designation: 'P1' }, occupancyConfirmedAt };
  const items = [
    { ...evs, id: cassetteId, number: 10, version: 1, positions: [] },
    {
      ...evs,
      id: evsId,
      number: 1,
      version: occupancyConfirmedAt ? 8 : 7,
      positions: [{ ...place, state: occupancyConfirmedAt ? 'FREE' : 'UNKNOWN' }],
    },
  ];
  return { items, total: items.length };
}
