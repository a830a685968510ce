import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import type { AnalysisJob, FieldEvidence, ProposedEdge } from '../../core/contracts/recognition.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import RecognitionUI from './RecognitionUI.tsx';
import { makeEdge, makeEntry, makeEvidence, makeId, makeRun, plan } from './recognitionFixtures.ts';

const start = page.getByRole('button', { name: 'Dokument analysieren' });
/** Opens the section that contains the choice of the analysis, and the button for the next one. */
const controls = page.getByText(/^Prüfung erforderlich · Objekte: 2/);

it('starts an analysis, shows its progress, and loads the results only when it has ended', async () => {
  const server = showRecognition({ runs: [], entries: [makeEntry(1)] });
  await start.click();
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  await expect.element(start).toBeDisabled();
  expect(server.sent).toEqual([
    { to: `POST /api/projects/${projectId}/documents/${plan.id}/analyses`, body: { version: 7, ocr: true } },
  ]);
  expect(server.reads.some((to) => to.includes('/entries'))).toBe(false);
  server.runs[0] = makeRun(9);
  await expect.element(page.getByRole('button', { name: /^KVz · 301/ })).toBeVisible();
  await controls.click();
  await expect.element(start).toBeEnabled();
});

it('keeps a form that was opened while an analysis was being started, and the choice of OCR for the next one', async () => {
  const answer = Promise.withResolvers<unknown>();
  const server = showRecognition({ runs: [makeRun(1)], entries: [makeEntry(1)], started: answer.promise });
  await controls.click();
  await page.getByRole('checkbox', { name: /^Lokales OCR/ }).click();
  await start.click();
  await page.getByRole('button', { name: /^KVz · 301/ }).click();
  await page.getByRole('button', { name: 'Bearbeiten' }).click();
  answer.resolve({ id: makeRun(9).id });
  await expect.element(start).toHaveAttribute('aria-busy', 'false');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  await page.getByLabelText('Analyselauf').selectOptions(makeRun(9).id);
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  server.runs[0] = makeRun(9);
  await controls.click();
  await start.click();
  await expect
    .poll(() => server.sent.map(({ body }) => body))
    .toEqual([
      { version: 7, ocr: false },
      { version: 7, ocr: false },
    ]);
});

it('closes the open connection when another analysis is chosen', async () => {
  showRecognition({ runs: [makeRun(1), makeRun(2)] });
  async function choose(run: AnalysisJob) {
    await controls.click();
    await page.getByLabelText('Analyselauf').selectOptions(run.id);
  }
  // Only an analysis that was shown before replaces the other one at once.
  await choose(makeRun(2));
  await choose(makeRun(1));
  await page.getByRole('button', { name: 'Vorläufige Verbindungen' }).click();
  const connection = page.getByRole('button', { name: /^301 → —/ });
  await connection.click();
  await choose(makeRun(2));
  await expect.element(connection).not.toBeInTheDocument();
});

it('leads to the manual import if an analysis has failed because of the format', async () => {
  const compatibility = { handlerId: '', handlerVersion: '', status: 'UNSUPPORTED', missing: [] } as const;
  const summary = { compatibility, warnings: [] };
  showRecognition({
    runs: [makeRun(1, { state: 'FAILED', errorCode: 'IMPORT_UNSUPPORTED_FORMAT', summary })],
  });
  await expect
    .element(page.getByRole('link', { name: 'Manuellen Importentwurf öffnen' }))
    .toHaveAttribute('href', `/projects/${projectId}/documents/${plan.id}?tab=draft`);
});

it('finds the new analysis if the answer to its start is lost', async () => {
  const server = showRecognition({ runs: [], losesAnswer: true });
  await start.click();
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  expect(server.sent).toHaveLength(1);
});

it('keeps the analysis and the connection of an open form when a newer analysis appears and the list changes', async () => {
  const server = showRecognition({ runs: [makeRun(1)], entries: [makeEntry(1), makeEntry(2)] });
  await page.getByRole('button', { name: 'Vorläufige Verbindungen' }).click();
  await page.getByRole('button', { name: /^301 → —/ }).click();
  await page.getByRole('button', { name: 'Bearbeiten' }).click();
  await page.getByLabelText('Grund der Korrektur').fill('Ziel fehlt');
  server.runs.unshift(makeRun(2));
  server.edges.length = 0;
  await server.refresh();
  await expect.element(page.getByLabelText('Grund der Korrektur')).toHaveValue('Ziel fehlt');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect.poll(() => server.sent).toHaveLength(1);
  expect(server.sent[0]).toEqual({
    to: `PATCH /api/projects/${projectId}/analyses/${makeId(101)}/edges/${makeId(501)}`,
    body: {
      version: 2,
      sourceEntryId: makeId(201),
      targetEntryId: null,
      status: 'NEW',
      reason: 'Ziel fehlt',
    },
  });
});

it('merges duplicates with their current versions, even after a colleague has changed one of them', async () => {
  const isDouble: Partial<ImportEntry> = {
    recognitionMeta: { category: 'REVIEW', reasons: [], duplicateKeys: ['kvz:301'] },
  };
  const entries = [makeEntry(1, isDouble), makeEntry(2, { ...isDouble, version: 5 })];
  const server = showRecognition({ runs: [makeRun(1)], entries, refusesMerge: true });
  await page.getByRole('button', { name: /^KVz · 301/ }).click();
  await page.getByRole('button', { name: 'Geprüfte Duplikate zusammenführen' }).click();
  const dialog = page.getByRole('dialog');
  const merge = dialog.getByRole('button', { name: 'Geprüfte Duplikate zusammenführen' });
  await dialog.getByRole('combobox', { name: 'Zielvorschlag' }).selectOptions('302');
  await dialog.getByLabelText('Grund der Korrektur').fill(' ab ');
  await expect.element(merge).toBeDisabled();
  await dialog.getByLabelText('Grund der Korrektur').fill('Derselbe Schrank');
  await merge.click();
  await dialog.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
  await merge.click();
  await expect.element(dialog).not.toBeInTheDocument();
  const versions = server.sent.map(({ body }) => body);
  expect(versions).toEqual([
    expect.objectContaining({ primaryVersion: 1, secondaryVersion: 5 }),
    expect.objectContaining({ primaryVersion: 1, secondaryVersion: 6, reason: 'Derselbe Schrank' }),
  ]);
});

it('shows for each value the text and the method by which it was read', async () => {
  const number = makeEvidence(makeId(201));
  const address = { id: makeId(402), fieldCode: 'address', normalized: 'Lindenweg 4' };
  const evidence = [
    number,
    { ...number, ...address },
    {
      ...number,
      id: makeId(403),
      fieldCode: 'note',
      normalized: 'Ecke',
      rawText: 'Eeke',
      method: 'OCR' as const,
    },
  ];
  showRecognition({ runs: [makeRun(1)], entries: [makeEntry(1)], evidence });
  await page.getByRole('button', { name: /^KVz · 301/ }).click();
  const read = page.getByRole('region', { name: 'Quellen' });
  await expect.poll(() => read.getByText(/^(KVz 301, Lindenweg 4|Eeke)$/).elements().length).toBe(2);
});

interface Answers {
  readonly runs: AnalysisJob[];
  readonly entries?: ImportEntry[];
  readonly edges?: ProposedEdge[];
  readonly evidence?: readonly FieldEvidence[];
  readonly losesAnswer?: boolean;
  /** The answer to the start of an analysis, if it is to arrive late. */
  readonly started?: Promise<unknown>;
  /** Refuses the first merge, as if a colleague had just changed the second entry. */
  readonly refusesMerge?: boolean;
}

/** Only the first of the analyses has found connections. */
function showRecognition({ runs, entries = [], edges = [makeEdge(1)], started, ...others }: Answers) {
  const reads: string[] = [];
  const firstId = runs[0]?.id ?? '';
  let isRefused = others.refusesMerge;
  const list = (items: readonly unknown[]) => ({ items, total: items.length });
  const { sent, show } = renderWithServer(<RecognitionUI projectId={projectId} document={plan} />, (to) => {
    reads.push(to);
    const [method = '', path = ''] = to.split(' ');
    const id = path.split('?')[0]?.split('/').pop();
    if (method === 'POST' && path.endsWith('/analyses')) {
      runs.unshift(makeRun(9, { state: 'RUNNING', stage: 'EXTRACTION', progress: 30, processedPages: 1 }));
      return others.losesAnswer ? Promise.reject(new TypeError('Lost')) : (started ?? { id: runs[0]?.id });
    }
    if (path.endsWith('/merge') && isRefused) {
      isRefused = false;
      entries[1] = { ...(entries[1] ?? makeEntry(2)), version: 6 };
      return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    }
    if (method !== 'GET') return {};
    if (path.includes('/evidence')) return list(others.evidence ?? [makeEvidence(makeId(201))]);
    if (path.includes('/import-drafts/')) return entries.find((entry) => entry.id === id);
    if (path.includes('/entries')) return list(entries);
    if (path.includes('/edges')) return list(path.includes(firstId) ? edges : []);
    return path.includes('/documents/') ? list(runs) : runs.find((run) => run.id === id);
  });
  /** Refetches the data, as happens when the user returns to the window. */
  async function refresh() {
    window.dispatchEvent(new Event('visibilitychange'));
    await expect.poll(() => reads.filter((to) => to.includes('/edges')).length).toBeGreaterThan(1);
  }
  return { sent, show, reads, runs, edges, refresh };
}
