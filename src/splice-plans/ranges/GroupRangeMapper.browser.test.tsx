import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { GroupRangeMapper } from './GroupRangeMapper.tsx';
import {
  branchId,
  makeContext,
  makeContextCable,
  numbersTo,
  planId,
  trunkId,
  tubeIdOf,
} from './rangeFixtures.ts';

const context = makeContext([
  [makeContextCable(trunkId, 'HK 1', numbersTo(12)), 'INCOMING'],
  [makeContextCable(branchId, 'KVz 7', numbersTo(12)), 'OUTGOING'],
]);
const check = page.getByRole('button', { name: 'Zuordnung prüfen' });
const save = page.getByRole('button', { name: 'Bestätigte Zuordnung als Entwurf speichern' });
const alert = page.getByRole('alert');
const sourceRange = page.getByLabelText('HK-Bd des Eingangskabels');
const targetRange = page.getByLabelText('Bd des Ausgangskabels');

it('saves only what the preview has shown, and requires a new preview after a refusal', async () => {
  let answer = new Response('{"code":"STALE_WRITE"}', { status: 409 });
  const { sent, show } = renderWithServer(
    <GroupRangeMapper projectId={projectId} planId={planId} version={1} cables={[]} />,
    (to) => {
      if (!to.startsWith('GET')) return answer;
      return to.includes('/tubes') ? listTubes(to) : context;
    },
    `/?cable=${branchId}`,
  );
  await page.getByText('Gruppenbereiche zuordnen').click();
  await check.click();
  await expect.element(alert).toHaveTextContent('Bitte prüfen Sie Ihre Eingaben.');

  await page.getByLabelText('Physisches Kabel').first().selectOptions('HK 1');
  await sourceRange.fill('1-13');
  await targetRange.fill('1-12');
  await check.click();
  await expect.element(alert).toHaveTextContent('Gruppe außerhalb der Kabelkapazität');

  // The check refuses what the server would refuse when saving.
  await sourceRange.fill('11-12');
  await targetRange.fill('1-2');
  await check.click();
  await expect.element(alert).toHaveTextContent('Eine Tube ist bereits zugeordnet oder reserviert.');

  await sourceRange.fill('1-2');
  await expect.element(alert).not.toBeInTheDocument();
  await targetRange.fill('4, 3');
  await check.click();
  await expect.element(page.getByText('HK-Bd 2 → Bd 3 · 12F')).toBeVisible();
  await targetRange.fill('5, 3');
  await expect.element(save).not.toBeInTheDocument();

  // Another tool changes the draft between check and save.
  await check.click();
  await expect.element(save).toBeVisible();
  show(<GroupRangeMapper projectId={projectId} planId={planId} version={2} cables={[]} />);
  await save.click();
  await expect.element(alert).toBeVisible();
  await expect.element(save).not.toBeInTheDocument();
  await expect.element(sourceRange).toHaveValue('1-2');

  answer = Response.json({});
  show(<GroupRangeMapper projectId={projectId} planId={planId} version={3} cables={[]} />);
  await check.click();
  await save.click();
  await expect.element(page.getByRole('status')).toHaveTextContent('Änderungen gespeichert.');
  await expect.element(sourceRange).toHaveValue('');
  await expect.element(page.getByLabelText('Physisches Kabel').first()).toHaveValue(trunkId);
  await expect.element(check).toHaveFocus();
  const pairs = [makePair(1, 5), makePair(2, 3)];
  expect(sent.map(({ body }) => body)).toEqual([
    { version: 2, deriveDependencies: true, pairs },
    { version: 3, deriveDependencies: true, pairs },
  ]);
});

/** The last tube of the trunk cable is in reserve. */
function listTubes(to: string) {
  const cable = to.includes(trunkId) ? trunkId : branchId;
  const items = numbersTo(12).map((number) => ({
    id: tubeIdOf(cable, number),
    connectionId: cable,
    number,
    rezizCount: 12,
    designation: null,
    origin: 'UNKNOWN',
    allocation: cable === trunkId && number === 12 ? 'RESERVE' : 'UNASSIGNED',
  }));
  return { items, total: items.length, page: 1, pageSize: 25 };
}

function makePair(source: number, target: number) {
  return { sourceTubeId: tubeIdOf(trunkId, source), targetTubeId: tubeIdOf(branchId, target), note: null };
}
