import { useQueryClient } from '@tanstack/react-query';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { lateRecords } from '../../core/api/lateRecords.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import PlanningUI from './PlanningUI.tsx';
import { idOf, schacht, tubeOf } from './planningFixtures.ts';

const comment = page.getByLabelText('Arbeitskommentar');
const card = (name: string) => page.getByRole('listitem').filter({ hasText: name });
const complete = (name: string) => card(name).getByRole('button', { name: 'Rohr als gespleißt markieren' });

function makeTask(number: number): SpliceTask {
  const { connection, ...tube } = tubeOf('HK 1', number);
  return {
    id: idOf(number),
    plan: { id: idOf(8), muffe: { designation: 'M1', schacht } },
    muffeId: idOf(9),
    sourceTube: { ...tube, connection: { ...connection, origin: 'POP', kvzId: null } },
    targetTube: null,
    evs: { number: 2 },
    cassette: { number: 3 },
    position: { code: 'B' },
    progress: { version: 4, completed: false, startedAt: null, updatedAt: '' },
  };
}

it('sends the typed comment only with the next completed splice', async () => {
  const tasks = [makeTask(1), makeTask(2)];
  const { sent } = renderWithServer(<PlanningUI projectId={projectId} admin={false} />, (to) => {
    const done = tasks.find(({ id }) => to.startsWith('PATCH') && to.includes(id));
    if (done) done.progress = { ...done.progress, version: 5, completed: true };
    return { items: tasks, total: 2, page: 1, pageSize: 25, completed: 0, started: 0 };
  });
  await comment.fill(' Rohr 1 war nass ');
  await complete('HK-Bd 1').click();
  await expect.element(complete('HK-Bd 1')).toBeDisabled();
  await expect.element(comment).toHaveValue('');
  await complete('HK-Bd 2').click();
  await expect.poll(() => sent).toHaveLength(2);
  expect(sent.map(({ body }) => body)).toEqual([
    { version: 4, completed: true, comment: 'Rohr 1 war nass' },
    { version: 4, completed: true },
  ]);
});

/** The list of a signed-in crew. */
function CrewList() {
  useQueryClient().setQueryData(queryKeys.session(), { user: { id: idOf(7) }, csrfToken: '' });
  return <PlanningUI projectId={projectId} admin={false} />;
}

it('doesn’t send a comment again that was stored with another completion whose answer was lost', async () => {
  const tasks = [makeTask(1), makeTask(2)];
  const stored: unknown[] = [];
  let isAway = false;
  const { sent } = renderWithServer(<CrewList />, (to) => {
    const done = !isAway && tasks.find(({ id }) => to.startsWith('PATCH') && to.includes(id));
    if (done) {
      done.progress = { ...done.progress, version: 5, completed: true };
      stored.push(sent.at(-1)?.body);
      isAway = stored.length === 1;
    }
    if (isAway) throw new TypeError('Failed to fetch');
    const author = { id: idOf(7) };
    const items = to.includes('/comments')
      ? [{ text: 'Rohr 1 war nass', assignmentId: idOf(1), author }]
      : tasks;
    return { items, total: 2, page: 1, pageSize: 25, completed: 0, started: 0 };
  });
  await comment.fill('Rohr 1 war nass');
  await complete('HK-Bd 1').click();
  await expect.element(card('HK-Bd 1').getByRole('alert')).toBeVisible();
  await complete('HK-Bd 2').click();
  await expect.element(card('HK-Bd 2').getByRole('alert')).toBeVisible();
  isAway = false;
  await complete('HK-Bd 2').click();
  await expect.element(comment).toHaveValue('');
  await expect.poll(() => stored).toHaveLength(2);
  expect(stored[1]).not.toHaveProperty('comment');
});

it('removes the note about a refused splice once the splice is completed, even without its comment', async () => {
  const tasks = [makeTask(1), makeTask(2)];
  let isRefused = true;
  renderWithServer(<PlanningUI projectId={projectId} admin={false} />, (to) => {
    const done = tasks.find(({ id }) => to.startsWith('PATCH') && to.includes(id));
    if (done && isRefused) {
      isRefused = false;
      return Response.json({ code: 'SERVER_ERROR' }, { status: 500 });
    }
    if (done) done.progress = { ...done.progress, version: 5, completed: true };
    return { items: tasks, total: 2, page: 1, pageSize: 25, completed: 0, started: 0 };
  });
  await comment.fill('Rohr 1 war nass');
  await complete('HK-Bd 1').click();
  await expect.element(card('HK-Bd 1').getByRole('alert')).toBeVisible();
  await complete('HK-Bd 2').click();
  await expect.element(comment).toHaveValue('');
  await expect.poll(() => lateRecords.list()).toHaveLength(1);
  await complete('HK-Bd 1').click();
  await expect.poll(() => lateRecords.list()).toEqual([]);
});
