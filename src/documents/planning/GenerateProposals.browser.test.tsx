import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { PlanningPreview } from '../../core/contracts/documentPlanning.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import PlanningUI from './PlanningUI.tsx';
import { idOf, makeProposal, schacht } from './planningFixtures.ts';

const generate = page.getByRole('button', { name: 'Vorschläge in den Entwurf übernehmen' });

it('generates proposals only once if the answer is lost, and then lists them without the previous search', async () => {
  const server = showGeneration();
  await server.preview();
  await expect.element(generate).toBeDisabled();
  await page.getByLabelText('Prüfkommentar / Begründung').fill('Import geprüft');
  await generate.click();
  await expect.element(page.getByText('C5 · Bd 1 · 12F')).toBeVisible();
  expect(server.reads.filter((to) => to.includes('/planning/')).at(-1)).toContain(
    '/planning/proposals?page=1&search=',
  );
  expect(server.sent.filter(({ to }) => to.endsWith('/generate'))).toHaveLength(1);
});

it('can’t generate proposals for a plan that needs a new revision first', async () => {
  const server = showGeneration({ requiresRevision: true });
  await page.getByLabelText('Prüfkommentar / Begründung').fill('Import geprüft');
  await server.preview();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Zuerst eine geprüfte Revision');
  await expect.element(generate).toBeDisabled();
});

it('ignores a preview that arrives after the user has changed the choice', async () => {
  const answer = Promise.withResolvers<void>();
  showGeneration({}, answer.promise);
  await page.getByLabelText('Physischer Eigentümer').selectOptions(`Muffe:${idOf(8)}`);
  await page.getByLabelText('Geprüfter Import').selectOptions(idOf(9));
  const look = page.getByRole('button', { name: 'Planungsvorschau' });
  await look.click();
  await page.getByLabelText('Geprüfter Import').selectOptions('');
  answer.resolve();
  await expect.element(look).toHaveAttribute('aria-busy', 'false');
  await expect.element(generate).not.toBeInTheDocument();
});

function showGeneration(fields: Partial<PlanningPreview> = {}, mayPreview = Promise.resolve()) {
  const reads: string[] = [];
  let existingId: string | null = null;
  const { sent } = renderWithServer(
    <PlanningUI projectId={projectId} admin />,
    (to) => {
      if (to.startsWith('GET')) reads.push(to);
      if (to.endsWith('/generate')) {
        existingId = idOf(1);
        return new Response('', { status: 502 });
      }
      if (to.endsWith('/preview')) return mayPreview.then(() => makePreview(existingId, fields));
      if (to.includes('/owners')) {
        const muffe = { id: idOf(8), designation: 'M8', schacht, splicePlans: [] };
        return { muffen: [muffe], pops: [], hasNext: false };
      }
      const document = { title: 'Faserkonzept', documentVersion: 'C' };
      const source = { id: idOf(9), jobId: idOf(10), createdAt: '', document };
      return { items: [to.includes('/sources') ? source : makeProposal(1)], total: 1 };
    },
    '/?part=Muffen&page=2&search=M8',
  );
  async function preview() {
    await page.getByLabelText('Physischer Eigentümer').selectOptions(`Muffe:${idOf(8)}`);
    await page.getByLabelText('Geprüfter Import').selectOptions(idOf(9));
    await page.getByRole('button', { name: 'Planungsvorschau' }).click();
    await expect.element(generate).toBeVisible();
  }
  return { sent, reads, preview };
}

function makePreview(existingId: string | null, fields: Partial<PlanningPreview>): PlanningPreview {
  return {
    sourceDocumentId: idOf(11),
    candidates: [{ key: 'a', kind: 'PAIR', category: 'PROPOSED', existingId, context: {} }],
    diagnostics: [],
    requiresRevision: false,
    token: 'token',
    ...fields,
  };
}
