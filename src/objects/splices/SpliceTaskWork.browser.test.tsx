import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { showWithServer } from '../../core/ui/showWithServer.tsx';
import { SpliceTaskWork } from './SpliceTaskWork.tsx';

const id = (digit: number) => `${digit}0000000-0000-4000-8000-000000000000`;
const worker = { id: id(8) };
const comment = page.getByLabelText('Arbeitskommentar');
const press = (name: string) => page.getByRole('button', { name });
const query = { data: undefined, error: null, isFetching: false, refetch: async () => undefined };

function makeTask(progress: Partial<SpliceTask['progress']> = {}): SpliceTask {
  const cable = { cableDesignation: 'HK 1', lineIdentifier: '' };
  const connection = { ...cable, origin: 'POP' as const, kvzId: null };
  return {
    id: id(1),
    plan: { id: id(2), pop: { designation: 'PoP Aue' } },
    popId: id(3),
    sourceTube: { number: 4, rezizCount: 12, connection },
    targetTube: null,
    evs: { number: 2 },
    cassette: { number: 3 },
    position: { code: 'B' },
    progress: { version: 5, completed: false, startedAt: null, updatedAt: '', ...progress },
  };
}

function work(progress?: Partial<SpliceTask['progress']>) {
  return <SpliceTaskWork projectId="p" task={makeTask(progress)} user={worker} query={query} />;
}

it('keeps the typed comment over a start, and sends it once with the completion that empties it', async () => {
  const { sent, show } = showWithServer(work(), () => ({}));
  await comment.fill(' Dämpfung 0,05 dB ');
  await press('Arbeit beginnen').click();
  await expect.poll(() => sent).toHaveLength(1);
  show(work({ version: 6, startedAt: '2026-01-01T00:00:00Z' }));
  await expect.element(press('Arbeit beginnen')).toBeDisabled();
  await expect.element(comment).toHaveValue(' Dämpfung 0,05 dB ');

  await press('Rohr als gespleißt markieren').click();
  const confirm = press('Bestätigen').element();
  if (confirm instanceof HTMLElement) confirm.click();
  if (confirm instanceof HTMLElement) confirm.click();
  await expect.element(comment).toHaveValue('');
  expect(sent).toEqual([
    { to: `POST /api/projects/p/planning/tasks/${id(1)}/start`, body: { version: 5 } },
    {
      to: `PATCH /api/projects/p/splice-assignments/${id(1)}/progress`,
      body: { version: 6, completed: true, comment: 'Dämpfung 0,05 dB' },
    },
  ]);
});

it.each([
  ['has arrived where the comment stands at the object', worker.id, 0],
  ['keeps its comment where a colleague was faster', id(9), 1],
])('a completion whose answer got lost %s', async (_, authorId, fields) => {
  const done = { version: 6, completed: true };
  const stored = { text: 'Rohr 3 geknickt', assignmentId: id(1), author: { id: authorId } };
  const { sent, show } = showWithServer(work(), (to) => {
    if (!to.startsWith('GET')) return new Response('', { status: 502 });
    const items = [to.includes('/comments') ? stored : makeTask(done)];
    return { items, total: 1, page: 1, pageSize: 25, completed: 1 };
  });
  await comment.fill('Rohr 3 geknickt');
  await press('Rohr als gespleißt markieren').click();
  await press('Bestätigen').click();
  const alert = page.getByRole('dialog').getByRole('alert');
  if (fields === 0) await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  else await expect.element(alert).toBeVisible();

  show(work(done));
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.poll(() => comment.elements()).toHaveLength(fields);
  expect(sent).toHaveLength(1);
});
