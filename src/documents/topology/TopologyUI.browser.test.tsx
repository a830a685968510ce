import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { TopologyItem } from '../../core/contracts/recognition.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { makeId, makeRun, plan, rectangle } from '../recognition/recognitionFixtures.ts';
import TopologyUI from './TopologyUI.tsx';

const reserve = makeItem(1, 'SPLICE_RESERVE', { cableDesignation: 'VK 9', sourceTube: 4, evsNumber: 70 });
const pair = makeItem(2, 'SPLICE_ASSIGNMENT', { cableDesignation: 'HK 9', sourceTube: 1 });
const comment = page.getByLabelText('Prüfkommentar / Begründung');

it('sends only changed fields with the version that the form is based on, and no fields with a rejection', async () => {
  const { sent } = showTopology();
  await openReview('VK 9');
  await expect.element(page.getByLabelText('HK-Bd am Zielende')).not.toBeInTheDocument();
  await comment.fill('Im Feld gesehen');
  await page.getByLabelText('EVS', { exact: true }).last().fill('');
  await page.getByLabelText('Bd am Quellende').fill('5x');
  await expect.element(page.getByRole('button', { name: 'Speichern' })).toBeDisabled();
  await page.getByLabelText('Bd am Quellende').fill('5');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect.element(comment).not.toBeInTheDocument();

  await openReview('VK 9', 'again');
  await comment.fill('Doch nicht');
  await page.getByLabelText('Bd am Quellende').fill('6');
  await page.getByRole('button', { name: 'Ablehnen' }).click();
  await expect.element(comment).not.toBeInTheDocument();
  expect(sent.map(({ body }) => body)).toEqual([
    { version: 3, action: 'EDIT', comment: 'Im Feld gesehen', fields: { sourceTube: 5 } },
    { version: 3, action: 'REJECT', comment: 'Doch nicht', fields: {} },
  ]);
});

it('keeps the item of an open form when it leaves the list and a newer analysis appears', async () => {
  const server = showTopology();
  await openReview('VK 9');
  await comment.fill('Im Feld gesehen');
  await expect.element(page.getByRole('button', { name: /HK 9/ })).toBeDisabled();
  server.items.shift();
  server.runs.unshift(makeRun(2));
  const reads = server.reads.length;
  window.dispatchEvent(new Event('visibilitychange'));
  await expect.poll(() => server.reads.length).toBeGreaterThan(reads + 1);
  await expect.element(comment).toHaveValue('Im Feld gesehen');
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.poll(() => server.sent).toHaveLength(1);
  expect(server.sent[0]).toEqual({
    to: `PATCH /api/projects/${projectId}/analyses/${makeId(101)}/topology/${reserve.id}`,
    body: { version: 3, action: 'CONFIRM', comment: 'Im Feld gesehen', fields: {} },
  });
});

it.each([
  ['KVZ_WITHOUT_CABLE', 'nodes'],
  ['CABLE_END_UNKNOWN', 'edges'],
])('opens a link to the problem %s in the section "%s"', async (problem, section) => {
  const { reads } = showTopology(`/?tab=topology&reviewProblem=${problem}`);
  await expect
    .poll(() => reads)
    .toContainEqual(expect.stringContaining(`topology?page=1&section=${section}&problem=${problem}`));
});

it('lets the user turn to older analyses if none on the first page has results', async () => {
  const failed = Array.from({ length: 25 }, (_, index) => makeRun(index + 2, { state: 'FAILED' }));
  showTopology('/', [...failed, makeRun(1)]);
  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect.element(page.getByRole('button', { name: /VK 9/ })).toBeVisible();
});

async function openReview(name: string, again?: 'again') {
  if (!again) await page.getByRole('button', { name: new RegExp(name) }).click();
  await page.getByRole('button', { name: 'Verbindung prüfen' }).click();
}

function showTopology(address = '/', runs = [makeRun(1)]) {
  const reads: string[] = [];
  const items = [reserve, pair];
  const list = (rows: readonly unknown[]) => ({ items: rows, total: rows.length });
  const { sent } = renderWithServer(
    <TopologyUI projectId={projectId} document={plan} />,
    (to) => {
      reads.push(to);
      if (to.startsWith('PATCH')) return {};
      if (to.includes('/documents/')) {
        const first = (Number(to.split('page=')[1]) - 1) * 25;
        return { items: runs.slice(first, first + 25), total: runs.length };
      }
      const id = to.split('/').pop();
      const item = [reserve, pair].find((candidate) => candidate.id === id);
      const statistics = { nodes: 0, edges: 2, exact: 2, review: 0, conflict: 0, confirmed: 0 };
      return item ?? { ...list(items), statistics, tree: [] };
    },
    address,
  );
  return { sent, reads, items, runs };
}

function makeItem(number: number, type: string, fields: TopologyItem['fields']): TopologyItem {
  return {
    id: makeId(700 + number),
    key: `${type} ${number}`,
    version: 3,
    type,
    category: 'EXACT',
    fields,
    sources: [{ rawText: 'Reserve', pageNumber: 1, rectangle }],
  };
}
