import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { ApiError } from '../../core/api/ApiError.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { SpliceTaskWork } from './SpliceTaskWork.tsx';
import { idOf, makeTask } from './taskFixture.ts';

const worker = { id: idOf(8) };
const comment = page.getByLabelText('Arbeitskommentar');
const press = (name: string) => page.getByRole('button', { name });
const query = { data: undefined, error: null, isFetching: false, refetch: async () => undefined };

function work(progress?: Partial<SpliceTask['progress']>) {
  return (
    <SpliceTaskWork projectId="p" task={makeTask(progress)} name="C1 · HK-Bd 4" user={worker} query={query} />
  );
}

it('keeps a typed comment when the splice is started, and sends it only once with the completion', async () => {
  const { sent, show } = renderWithServer(work(), () => ({}));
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
    { to: `POST /api/projects/p/planning/tasks/${idOf(1)}/start`, body: { version: 5 } },
    {
      to: `PATCH /api/projects/p/splice-assignments/${idOf(1)}/progress`,
      body: { version: 6, completed: true, comment: 'Dämpfung 0,05 dB' },
    },
  ]);
});

it.each([
  ['counts as stored if its comment is stored', worker.id, 0],
  ['leaves the comment in its field if a colleague was faster', idOf(9), 1],
])('a completion whose answer is lost %s', async (_, authorId, fields) => {
  const done = { version: 6, completed: true };
  const stored = { text: 'Rohr 3 geknickt', assignmentId: idOf(1), author: { id: authorId } };
  const { sent, show } = renderWithServer(work(), (to) => {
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

it('sends the typed text as a comment if a colleague has completed the splice first', async () => {
  const { sent, show } = renderWithServer(work(), () => ({ items: [], total: 0, page: 1, pageSize: 25 }));
  await comment.fill('Rohr 3 geknickt ');
  show(work({ version: 6, completed: true }));
  await comment.fill('');
  await expect.element(press('Kommentar hinzufügen')).toBeDisabled();
  await comment.fill('Rohr 3 geknickt ');
  await press('Kommentar hinzufügen').click();
  await expect.element(comment).not.toBeInTheDocument();
  expect(sent).toEqual([
    {
      to: `POST /api/projects/p/pops/${idOf(3)}/comments`,
      body: { text: 'Rohr 3 geknickt', assignmentId: idOf(1) },
    },
  ]);
});

it('stores the typed text as a comment on the closure or POP if the splice’s plan was replaced', async () => {
  const error = new ApiError(404, 'NOT_FOUND');
  const { sent, show } = renderWithServer(work(), () => ({ items: [], total: 0, page: 1, pageSize: 25 }));
  await comment.fill('Rohr 3 geknickt');
  show(
    <SpliceTaskWork
      projectId="p"
      task={makeTask()}
      name="C1 · HK-Bd 4"
      user={worker}
      query={{ ...query, error }}
    />,
  );
  await press('Kommentar hinzufügen').click();
  const body = { text: 'C1 · HK-Bd 4: Rohr 3 geknickt', assignmentId: null };
  await expect.poll(() => sent).toEqual([{ to: `POST /api/projects/p/pops/${idOf(3)}/comments`, body }]);
});

it('keeps a second comment that the user types while the outcome of the first is unknown', async () => {
  const stored: object[] = [];
  let isAway = false;
  const { sent, show } = renderWithServer(work(), (to) => {
    if (to.startsWith('POST') && !isAway) {
      stored.push({
        ...{ id: idOf(7), text: 'Rohr 3 geknickt', assignmentId: idOf(1) },
        ...{ version: 0, createdAt: '2026-01-01T00:00:00Z', author: { ...worker, name: 'Anna' } },
      });
      isAway = true;
    }
    if (isAway) throw new TypeError('Failed to fetch');
    return { items: stored, total: stored.length, page: 1, pageSize: 25 };
  });
  await comment.fill('Rohr 3 geknickt');
  show(work({ version: 6, completed: true }));
  await press('Kommentar hinzufügen').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await comment.fill('Muffe feucht');
  isAway = false;
  await press('Kommentar hinzufügen').click();
  await expect.element(page.getByRole('status')).toHaveTextContent('Rohr 3 geknickt');
  await expect.element(comment).toHaveValue('Muffe feucht');
  expect(sent).toHaveLength(1);
});
