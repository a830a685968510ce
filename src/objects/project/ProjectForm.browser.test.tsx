import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { showWithServer } from '../../core/ui/showWithServer.tsx';
import { ProjectForm } from './ProjectForm.tsx';

const projectId = 'aaaaaaaa-0000-4000-8000-000000000001';
const save = page.getByRole('button', { name: 'Speichern' });

it('creates one project though its first answer gets lost, and none without a name', async () => {
  const onSaved = vi.fn();
  const answers = [new Response('', { status: 502 }), Response.json({ id: projectId })];
  const { sent } = showWithServer(<ProjectForm onSaved={onSaved} />, () => answers.shift());
  await page.getByLabelText('Projektname').fill('   ');
  await save.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Bitte prüfen');
  expect(sent).toEqual([]);

  await page.getByLabelText('Projektname').fill(' Nordstadt ');
  await save.click();
  await expect.poll(() => onSaved.mock.calls).toEqual([[projectId]]);
  expect(sent[0]?.body).toEqual({
    name: 'Nordstadt',
    locality: '',
    description: '',
    status: 'ACTIVE',
    requestId: expect.stringMatching(/^[0-9a-f-]{36}$/),
  });
  expect(sent[1]).toEqual(sent[0]);
});

it('creates what was typed after a lost answer under an id of its own, and the same under the first one', async () => {
  const { sent } = showWithServer(
    <ProjectForm onSaved={() => {}} />,
    () => new Response('', { status: 502 }),
  );
  const name = page.getByLabelText('Projektname');
  await name.fill('Nord');
  await save.click();
  await expect.poll(() => sent).toHaveLength(2);
  await expect.element(page.getByRole('alert')).toBeVisible();
  await save.click();
  await expect.poll(() => sent).toHaveLength(4);
  await name.fill('Nordost');
  await save.click();
  await expect.poll(() => sent).toHaveLength(6);
  expect(sent[2]).toEqual(sent[0]);
  const ids = sent.map(({ body }) => (body as { requestId: string }).requestId);
  expect(ids[4]).not.toBe(ids[0]);
});
