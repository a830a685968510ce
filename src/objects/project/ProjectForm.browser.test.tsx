import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Project, ProjectCreateInput } from '../../core/contracts/projects.ts';
import { nameProjectStatus } from '../../core/display/nameState.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { ProjectForm } from './ProjectForm.tsx';
import { projectFixture } from './projectFixture.ts';

const save = page.getByRole('button', { name: 'Speichern' });
const name = page.getByLabelText('Projektname');

it('creates only one project if the answer is lost, and none without a name', async () => {
  const { onSaved, server, sent } = openForm();
  await name.fill('   ');
  await save.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Bitte prüfen');
  expect(sent).toEqual([]);

  server.fault = 'LOSE_ANSWER';
  await name.fill(' Nordstadt ');
  await save.click();
  await expect.poll(() => onSaved.mock.calls).toHaveLength(1);
  expect(onSaved).toHaveBeenCalledWith(server.projects[0]?.id);
  expect(sent.map(({ body }) => body)).toEqual([
    {
      name: 'Nordstadt',
      locality: '',
      description: '',
      status: 'ACTIVE',
      requestId: expect.stringMatching(/^[0-9a-f-]{36}$/),
    },
  ]);
});

it('resends the same input with the same request id, and another name with a new one', async () => {
  const { server, sent } = openForm();
  server.fault = 'HANG_UP';
  await name.fill('Nord');
  for (const count of [1, 2]) {
    await save.click();
    await expect.poll(() => sent).toHaveLength(count);
    await expect.element(page.getByRole('alert')).toBeVisible();
  }
  await name.fill('Nordost');
  await save.click();
  await expect.poll(() => sent).toHaveLength(3);
  const [first, second, third] = sent.map(({ body }) => (body as { requestId: string }).requestId);
  expect(second).toBe(first);
  expect(third).not.toBe(first);
});

it('links to a project that was created although its answer was lost, instead of creating a second one with a corrected name', async () => {
  const { onSaved, server, sent } = openForm();
  server.fault = 'LOSE_ANSWER';
  server.isAwayAfterwards = true;
  await name.fill('Nrod');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await name.fill('Nord');
  server.isAwayAfterwards = false;
  await save.click();
  await expect.element(page.getByText('Schon angelegt: „Nrod“.')).toBeVisible();
  await expect
    .element(page.getByRole('link', { name: 'Öffnen' }))
    .toHaveAttribute('href', `/projects/${server.projects[0]?.id}`);
  await expect.element(name).toHaveValue('Nord');
  expect(sent).toHaveLength(1);
  expect(onSaved).not.toHaveBeenCalled();
});

it('names a project’s status, also one that this version doesn’t know yet', () => {
  const statuses = ['ACTIVE', 'ARCHIVED', 'PAUSED'].map((status) =>
    Project.parse({ ...projectFixture, status }),
  );
  expect(statuses.map(({ status }) => nameProjectStatus(status))).toEqual(['Aktiv', 'Archiviert', 'PAUSED']);
});

it('shows an unknown status, and never replaces it unasked', async () => {
  const project = Project.parse({ ...projectFixture, status: 'PAUSED' });
  const { sent } = renderWithServer(<ProjectForm project={project} onSaved={vi.fn()} />, () => project);
  const status = page.getByLabelText('Status');
  await expect.element(status).toHaveValue('PAUSED');
  await name.fill('Nordstadt');
  await save.click();
  await expect.element(status).toBeInvalid();
  expect(sent).toEqual([]);
  await status.selectOptions('Archiviert');
  await save.click();
  await expect.poll(() => sent).toMatchObject([{ body: { name: 'Nordstadt', status: 'ARCHIVED' } }]);
});

function openForm() {
  const onSaved = vi.fn();
  const server = {
    projects: [] as Project[],
    fault: undefined as 'LOSE_ANSWER' | 'HANG_UP' | undefined,
    isAwayAfterwards: false,
  };
  const { sent } = renderWithServer(<ProjectForm onSaved={onSaved} />, (to) => {
    if (to.startsWith('GET')) {
      if (server.isAwayAfterwards && sent.length > 0) throw new TypeError('Failed to fetch');
      return { items: server.projects, total: server.projects.length, page: 1, pageSize: 25 };
    }
    if (server.fault === 'HANG_UP') throw new TypeError('Failed to fetch');
    const { requestId = '', ...input } = ProjectCreateInput.parse(sent.at(-1)?.body);
    const created = { ...projectFixture, ...input, id: requestId };
    server.projects.push(created);
    if (server.fault === 'LOSE_ANSWER') throw new TypeError('Failed to fetch');
    return created;
  });
  return { onSaved, server, sent };
}
