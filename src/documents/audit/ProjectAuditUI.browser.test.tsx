import { beforeEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { AuditBatch, AuditFinding } from '../../core/contracts/projectAudit.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { idOf, markedCable } from '../planning/planningFixtures.ts';
import ProjectAuditUI from './ProjectAuditUI.tsx';

const press = (name: string) => page.getByRole('button', { name });
const applyNext = press('Nächstes Paket ausdrücklich anwenden');
const reason = page.getByLabelText('Prüfkommentar / Begründung');

beforeEach(() => sessionStorage.clear());

it('applies a batch to one closure after the other, and continues if an answer is lost', async () => {
  const server = showAudit();
  await expect.element(press('Letztes Paket öffnen')).toBeDisabled();
  await page.getByLabelText('Geprüfter Import').selectOptions(idOf(9));
  await reason.fill('Alles neu');
  await press('Paketvorschau vorbereiten').click();
  await expect.element(page.getByText('0 / 3 Eigentümer')).toBeVisible();

  server.losesAnswer = true;
  await applyNext.click();
  await expect.element(page.getByText('1 / 3 Eigentümer')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  server.losesAnswer = false;
  await applyNext.click();
  await expect.element(page.getByText('2 / 3 Eigentümer')).toBeVisible();
  await applyNext.click();
  await expect.element(page.getByText(/^3 \/ 3 Eigentümer.*Abgeschlossen$/)).toBeVisible();
  await expect.element(applyNext).not.toBeInTheDocument();
  const [prepared, ...steps] = server.sent.map(({ body }) => body);
  expect(prepared).toEqual({ applicationId: idOf(9), scope: { kind: 'Project' }, reason: 'Alles neu' });
  expect(steps).toEqual([0, 1, 2].map((at) => ({ checkpoint: { at }, action: 'APPLY_NEXT' })));
});

it('continues from the answer to a step if the batch can’t be refetched, but ignores a late answer', async () => {
  sessionStorage.setItem(`planningBatch:${projectId}`, idOf(20));
  const firstAnswer = Promise.withResolvers<void>();
  const server = showAudit();
  await press('Letztes Paket öffnen').click();
  server.answersAfter = firstAnswer.promise;
  await applyNext.click();
  await expect.poll(() => server.sent.length).toBe(1);
  server.answersAfter = undefined;
  server.show(null);
  await expect.element(applyNext).not.toBeInTheDocument();
  server.show(<ProjectAuditUI projectId={projectId} />);
  await press('Letztes Paket öffnen').click();
  await expect.element(page.getByText('1 / 3 Eigentümer')).toBeVisible();

  server.refusesReads = true;
  await applyNext.click();
  await expect.element(page.getByText('2 / 3 Eigentümer')).toBeVisible();
  const readsBefore = server.reads.length;
  firstAnswer.resolve();
  await expect.poll(() => server.reads.length).toBeGreaterThan(readsBefore);
  await press('Weitere Pakete abbrechen').click();
  await expect.element(page.getByText(/^2 \/ 3 Eigentümer.*Abgebrochen$/)).toBeVisible();
  expect(server.sent.map(({ body }) => body)).toEqual([
    { checkpoint: { at: 0 }, action: 'APPLY_NEXT' },
    { checkpoint: { at: 1 }, action: 'APPLY_NEXT' },
    { checkpoint: { at: 2 }, action: 'CANCEL' },
  ]);
});

it('reopens the last batch of this window, which can only be cancelled if its data has changed', async () => {
  sessionStorage.setItem(`planningBatch:${projectId}`, idOf(20));
  const server = showAudit({ stale: true });
  await press('Letztes Paket öffnen').click();
  await expect.element(applyNext).toBeDisabled();
  await press('Weitere Pakete abbrechen').click();
  await expect.element(page.getByText(/Abgebrochen$/)).toBeVisible();
  expect(server.sent.map(({ body }) => body)).toEqual([{ checkpoint: { at: 0 }, action: 'CANCEL' }]);
});

it.each([
  ['cables', 'VK 7'],
  ['kvz', 'Kabel 7f39'],
])('in the tab "%s", searches for %s if the user types a cable’s mark', async (tab, searched) => {
  const server = showAudit({}, `/?tab=${tab}&search=Kabel+7f39`);
  const readSearch = () => {
    const read = server.reads.findLast((to) => to.includes('/inventory')) ?? '';
    return new URLSearchParams(read.split('?')[1]).get('search');
  };
  await expect.poll(readSearch).toBe(searched);
});

it('loads findings only after an import was chosen, and confirms one of two readings with a reason', async () => {
  const server = showAudit({}, '/?tab=conflicts');
  await expect.element(page.getByText('Wählen Sie einen geprüften Import als Quelle.')).toBeVisible();
  expect(server.reads.filter((to) => to.includes('/findings'))).toEqual([]);
  await page.getByLabelText('Geprüfter Import').selectOptions(idOf(9));
  await reason.fill('Vor Ort gemessen');
  const confirm = press('Belegten Wert ausdrücklich bestätigen');
  await expect.element(confirm).toBeDisabled();
  await expect
    .element(page.getByRole('link', { name: 'Grafikquelle · Seite 2' }))
    .toHaveAttribute(
      'href',
      `/projects/${projectId}/documents/${idOf(31)}?tab=topology&sourcePage=2&sourceRect=${encodeURIComponent(JSON.stringify(rectangle))}`,
    );
  await page.getByLabelText('Bestätigter Wert').selectOptions('GRAPHIC');
  await confirm.click();
  await expect.poll(() => server.sent).toHaveLength(1);
  expect(server.sent).toEqual([
    {
      to: `PATCH /api/projects/${projectId}/analyses/${idOf(10)}/topology/${idOf(30)}`,
      body: {
        ...{ version: 2, action: 'CONFIRM', comment: 'Vor Ort gemessen' },
        fields: { selectedVariant: 'GRAPHIC' },
      },
    },
  ]);
  // The finding leaves the list once it is decided, and the list takes the focus.
  await expect.element(confirm).not.toBeInTheDocument();
  await expect.element(page.getByRole('region', { name: 'Konflikte' })).toHaveFocus();
});

const rectangle = { x: 0.1, y: 0.2, width: 0.3, height: 0.1 };
const finding: AuditFinding = {
  ...{ id: idOf(30), version: 2, jobId: idOf(10), documentId: idOf(31), type: 'SOURCE_CONTRADICTION' },
  ...{ category: 'CONFLICT', priority: 'HIGH', evidenceClass: 'UNRESOLVED' },
  fields: { cableDesignation: 'VK 9' },
  missing: ['SOURCE_CONFLICT_DECISION'],
  conflictEvidence: {
    valueA: { value: '96F' },
    valueB: { value: '48F', source: { pageNumber: 2, rectangle } },
  },
  sources: [],
};

function showAudit(fields: Partial<AuditBatch> = {}, address = '/') {
  const reads: string[] = [];
  const next = { ownerType: 'Muffe', ownerId: idOf(8), candidates: 2, review: 0, unresolved: 1 };
  let batch: AuditBatch = {
    ...{ batchId: idOf(20), status: 'READY', cursor: 0, total: 3, created: 0, reused: 0, stale: false },
    ...{ checkpoint: { at: 0 }, next: { ...next, requiresRevision: false } },
    ...fields,
  };
  const server = {
    ...{ reads, losesAnswer: false, refusesReads: false },
    answersAfter: undefined as Promise<void> | undefined,
  };
  function step(action: string) {
    const cursor = action === 'CANCEL' ? batch.cursor : batch.cursor + 1;
    const status = action === 'CANCEL' ? 'CANCELLED' : cursor === 3 ? 'COMPLETED' : 'READY';
    batch = { ...batch, cursor, status, checkpoint: { at: cursor } };
  }
  const { sent, show } = renderWithServer(
    <ProjectAuditUI projectId={projectId} />,
    (to) => {
      if (to.startsWith('GET')) reads.push(to);
      if (to.endsWith('/step')) {
        step(JSON.stringify(sent.at(-1)?.body).includes('CANCEL') ? 'CANCEL' : 'APPLY_NEXT');
        const answer = batch;
        if (server.answersAfter) return server.answersAfter.then(() => answer);
        return server.losesAnswer ? Promise.reject(new TypeError('Lost')) : answer;
      }
      if (to.startsWith('GET') && server.refusesReads) return new Response(null, { status: 503 });
      if (to.includes('/batches')) return batch;
      if (to.includes('/cables')) return { items: [markedCable], total: 1 };
      if (to.includes('/object-search/')) return { selected: { label: 'M8' } };
      if (to.includes('/summary')) {
        const counts = { inventory: {}, reserves: 0, physical: {}, uniqueCandidatePairs: 0 };
        return { ...counts, evsPositions: {}, assignments: [] };
      }
      const document = { title: 'Faserkonzept', documentVersion: 'C' };
      const source = { id: idOf(9), jobId: idOf(10), createdAt: '', document };
      if (to.includes('/sources')) return { items: [source], total: 1 };
      const open = sent.length === 0 ? [finding] : [];
      return { items: open, total: open.length };
    },
    address,
  );
  return Object.assign(server, { sent, show });
}
