import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { type ExcelRow, ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { testGroup, testReview } from '../engineering/reviewFixtures.ts';
import { testSession } from '../sessionFixture.ts';
import { ImportInputScope } from '../shared/ImportInputScope.tsx';
import { TestCorrector } from '../wizard/TestCorrector.tsx';
import { ExcelErrorEditor } from './ExcelErrorEditor.tsx';
import '../../core/ui/tokens.css';
import '../../core/ui/look.css';
import { typeFast } from '../../core/ui/typeFast.ts';

const cable: ExcelRow = { row: 3, cells: { A: 'K-1', B: 'HK 1' } };
const rows = ExcelRowPage.parse({
  rows: [cable],
  headers: { A: 'CableId', B: 'Designation' },
  editableColumns: ['A', 'B'],
  corrections: [],
  suggestions: [],
  addedRows: [],
  referenceLabels: {},
  totalRows: 1,
});
const atCell = (code: string, row: number): ImportIssue => ({
  severity: 'ERROR',
  code,
  message: `Bitte prüfen: ${row}`,
  requiresResolutionBeforeApply: true,
  details: { sheet: 'Cables', row, fields: [{ column: 'B', value: '' }] },
});
const session: ImportSession = {
  ...testSession,
  errors: [atCell('VALUE_MISSING', 3)],
  sourceMetadata: { ...testSession.sourceMetadata, sheetNames: ['Cables', 'SpliceMap'] },
};
const next: ImportSession = { ...session, version: 2, normalizedModelHash: 'hash-2' };

it('opens the cell of an issue, reports within view that it was saved, and returns to the issue', async () => {
  const { sent } = showEditor({ '/excel-correction': () => next });
  await openIssue();
  await expect.poll(() => document.activeElement?.textContent).toContain('Cables · Zeile 3 · B Designation');
  await userEvent.fill(field('Neuer Wert'), 'HK 7');
  await press('Speichern und prüfen');
  await expect.element(page.getByText('Änderung gespeichert. Prüfung aktualisiert.')).toBeInViewport();
  expect(sent.map(({ body }) => body)).toEqual([
    { sheet: 'Cables', row: 3, column: 'B', value: 'HK 7', expectedVersion: 1, expectedModelHash: 'hash-1' },
  ]);
  await press('Zur Prüfung belassen');
  await expect.element(button('Zeile öffnen')).toHaveFocus();
});

it('focuses the row of an issue whose cell can’t be corrected', async () => {
  showEditor({ '/excel-rows': () => ({ ...rows, editableColumns: ['A'] }) });
  await openIssue();
  await expect.poll(() => document.activeElement?.textContent).toMatch(/^Zeile 3/);
});

it('keeps the input and the rows while another panel saves, and updates untouched fields', async () => {
  const later = Promise.withResolvers<ExcelRowPage>();
  const { show } = showEditor({
    '/excel-rows': ({ version }) => (version === 1 ? rows : later.promise),
  });
  await openIssue();
  await userEvent.fill(field('Neuer Wert'), 'HK 7');
  show(next);
  await expect.element(page.getByText('Zeilen werden geladen…')).toBeVisible();
  await expect.element(field('Neuer Wert')).toHaveValue('HK 7');
  later.resolve({ ...rows, rows: [{ row: 3, cells: { A: 'K-1', B: 'HK 2' } }] });
  await expect.element(button('B · Designation HK 2')).toBeVisible();
  await expect.element(field('Neuer Wert')).toHaveValue('HK 7');
  await press('Eingabe verwerfen');
  await expect.element(field('Neuer Wert')).toHaveValue('HK 2');
});

it('discards the input before it undoes a correction, and only that with a double click', async () => {
  const correction = { sheet: 'Cables', row: 3, column: 'B', value: 'HK 1', originalValue: 'HK 0' };
  const { sent } = showEditor({
    '/excel-rows': () => ({ ...rows, corrections: [correction] }),
    '/excel-correction': () => next,
  });
  await openIssue();
  await userEvent.fill(field('Neuer Wert'), 'HK 7');
  await userEvent.dblClick(button('Eingabe verwerfen'));
  await expect.element(field('Neuer Wert')).toHaveValue('HK 1');
  await expect.element(button('Eingabe verwerfen')).toHaveFocus();
  expect(sent).toEqual([]);
  await press('Eingabe verwerfen');
  await expect.poll(() => sent.map(({ body }) => body)).toMatchObject([{ value: 'HK 0' }]);
});

it('asks before it discards the input in a cell, and only then', async () => {
  const { askBefore } = showEditor({});
  await openIssue();
  await press('A · CableId K-1');
  expect(askBefore).not.toHaveBeenCalled();
  await userEvent.fill(field('Neuer Wert'), 'K-7');
  await press('B · Designation HK 1');
  await press('Zeile öffnen');
  await press('Zeilen der Quelldatei ausblenden');
  await press('Zeilen des Blatts anzeigen');
  await page.getByLabelText('Blatt').selectOptions('SpliceMap');
  expect(askBefore).toHaveBeenCalledTimes(5);
  await expect.element(field('Neuer Wert')).toHaveValue('K-7');
});

it('debounces the search for rows, and cancels the previous request', async () => {
  const { asked } = showEditor({
    '/excel-rows': ({ to }) => (to.includes('search=HK') ? new Promise(() => {}) : rows),
  });
  await press('Zeilen der Quelldatei öffnen');
  await typeFast(page.getByRole('searchbox'), 'HK');
  await expect.poll(() => asked().at(-1)?.to).toContain('search=HK');
  await typeFast(page.getByRole('searchbox'), ' 12');
  await expect.poll(() => asked().at(-1)?.to).toContain('search=HK%2012');
  const searches = asked().filter(({ to }) => to.includes('search='));
  expect(searches.map(({ isCancelled }) => isCancelled)).toEqual([true, false]);
  // The previous rows stay until new ones arrive.
  await expect.element(page.getByText('Zeile 3 · K-1')).toBeVisible();
});

it('keeps the rows if newer ones cannot be loaded, and retries', async () => {
  let isAway = false;
  const { show } = showEditor({
    '/excel-rows': () => (isAway ? Response.json({ code: 'SERVER_ERROR' }, { status: 503 }) : rows),
  });
  await press('Zeilen der Quelldatei öffnen');
  await expect.element(page.getByText('Zeile 3 · K-1')).toBeVisible();
  isAway = true;
  show(next);
  await expect.element(page.getByText('Zeile 3 · K-1')).toBeVisible();
  const retries = page.getByText('Erneut versuchen');
  await expect.poll(() => retries.elements().length).toBe(2);
  isAway = false;
  await retries.last().click();
  await expect.poll(() => retries.elements().length).toBe(1);
});

it.each([
  ['is treated as added if the workbook contains it', next, true],
  ['can be sent again if the workbook does not contain it', session, false],
])('a new row whose answer was lost %s', async (_, sessionAfter, isThere) => {
  const added: ExcelRow = { row: 4, cells: { A: 'K-2', B: '' } };
  let hasBeenSent = false;
  const { sent } = showEditor(
    {
      '/excel-rows': () =>
        hasBeenSent && isThere
          ? { ...rows, rows: [cable, added], addedRows: [{ row: 4 }], totalRows: 2 }
          : rows,
      '/excel-added-row': () => {
        hasBeenSent = true;
        throw new TypeError('Failed to fetch');
      },
    },
    sessionAfter,
  );
  await press('Zeilen der Quelldatei öffnen');
  await press('Fehlende Zeile hinzufügen');
  await userEvent.fill(field('A · CableId'), 'K-2');
  await expect.element(button('Speichern und prüfen')).toBeDisabled();
  await userEvent.fill(field('Grund für das Hinzufügen'), 'fehlte');
  await press('Speichern und prüfen');
  if (isThere) {
    await expect.element(page.getByText('Zeile gespeichert, Import erneut geprüft.')).toBeInViewport();
    await expect.element(page.getByText('Zeile 4 · K-2')).toBeVisible();
  } else {
    await expect.element(page.getByText(/^Nicht gespeichert/)).toBeInViewport();
    await expect.element(field('A · CableId')).toHaveValue('K-2');
    await expect.element(button('Speichern und prüfen')).toBeEnabled();
  }
  expect(sent.map(({ body }) => body)).toMatchObject([{ sheet: 'Cables', cells: { A: 'K-2' } }]);
});

it('does not add a row again that turns out to be stored', async () => {
  let isThere = false;
  const added: ExcelRow = { row: 4, cells: { A: 'K-2' } };
  const { sent } = showEditor({
    '/excel-rows': () =>
      isThere ? { ...rows, rows: [cable, added], addedRows: [{ row: 4 }], totalRows: 2 } : rows,
    '/excel-added-row': () => Promise.reject(new TypeError('Failed to fetch')),
    [`/${session.sessionId}`]: () => (isThere ? next : session),
  });
  await press('Zeilen der Quelldatei öffnen');
  await press('Fehlende Zeile hinzufügen');
  await userEvent.fill(field('A · CableId'), 'K-2');
  await userEvent.fill(field('Grund für das Hinzufügen'), 'fehlte');
  await press('Speichern und prüfen');
  await expect.element(page.getByText(/^Nicht gespeichert/)).toBeInViewport();
  isThere = true;
  await press('Speichern und prüfen');
  await expect.element(page.getByText('Zeile 4 · K-2')).toBeVisible();
  expect(sent).toHaveLength(1);
});

it('reports that a row was added after all, and adds the next one only after another click', async () => {
  let isAway = false;
  let now = session;
  const added: ExcelRow = { row: 4, cells: { A: 'K-2' } };
  const answer = (value: unknown) => (isAway ? Promise.reject(new TypeError('Failed to fetch')) : value);
  const { sent } = showEditor({
    '/excel-rows': () =>
      answer(
        now === session ? rows : { ...rows, rows: [cable, added], addedRows: [{ row: 4 }], totalRows: 2 },
      ),
    '/excel-added-row'() {
      isAway = now === session;
      now = isAway ? next : { ...next, version: 3 };
      return answer(now);
    },
    [`/${session.sessionId}`]: () => answer(now),
  });
  await press('Zeilen der Quelldatei öffnen');
  await press('Fehlende Zeile hinzufügen');
  await userEvent.fill(field('A · CableId'), 'K-2');
  await userEvent.fill(field('Grund für das Hinzufügen'), 'fehlte');
  await press('Speichern und prüfen');
  await expect.element(page.getByText(/^Der Server ist nicht erreichbar/)).toBeInViewport();
  await userEvent.fill(field('A · CableId'), 'K-3');
  isAway = false;
  await press('Speichern und prüfen');
  await expect.element(page.getByText('Schon angelegt: „K-2“.')).toBeVisible();
  expect(sent).toHaveLength(1);
  await press('Öffnen');
  await expect.element(page.getByText('Zeile 4 · K-2')).toBeVisible();
  await expect.element(field('A · CableId')).toHaveValue('K-3');
  await press('Zusätzlich anlegen');
  await expect
    .poll(() => sent.map(({ body }) => body))
    .toMatchObject([{ cells: { A: 'K-2' } }, { cells: { A: 'K-3' }, expectedVersion: 2 }]);
});

it('bases the next correction on the previous one, whose answer was lost', async () => {
  let now = session;
  let value = 'HK 1';
  let isAway = false;
  const { sent } = showEditor({
    '/excel-rows': () =>
      isAway
        ? Promise.reject(new TypeError('Failed to fetch'))
        : { ...rows, rows: [{ row: 3, cells: { A: 'K-1', B: value } }] },
    '/import-1': () => (isAway ? Promise.reject(new TypeError('Failed to fetch')) : now),
    '/excel-correction'() {
      if (now.version > 1) return { ...next, version: 3 };
      [now, value, isAway] = [next, 'HK 7', true];
      throw new TypeError('Failed to fetch');
    },
  });
  await openIssue();
  await userEvent.fill(field('Neuer Wert'), 'HK 7');
  await press('Speichern und prüfen');
  await expect.element(page.getByText(/^Der Server ist nicht erreichbar/)).toBeInViewport();
  isAway = false;
  await userEvent.fill(field('Neuer Wert'), 'HK 8');
  await press('Speichern und prüfen');
  await expect.element(page.getByText('Änderung gespeichert. Prüfung aktualisiert.')).toBeInViewport();
  // The first correction is found to be saved before the next one is sent.
  await expect
    .poll(() => sent.map(({ body }) => body))
    .toMatchObject([
      { value: 'HK 7', expectedVersion: 1 },
      { value: 'HK 8', expectedVersion: 2, expectedModelHash: 'hash-2' },
    ]);
});

it('treats a correction whose answer was lost as saved once the cell contains its value', async () => {
  let value = 'HK 1';
  showEditor(
    {
      '/excel-rows': () => ({ ...rows, rows: [{ row: 3, cells: { A: 'K-1', B: value } }] }),
      '/excel-correction': () => {
        value = 'HK 7';
        throw new TypeError('Failed to fetch');
      },
    },
    next,
  );
  await openIssue();
  await userEvent.fill(field('Neuer Wert'), 'HK 7');
  await press('Speichern und prüfen');
  await expect.element(page.getByText('Änderung gespeichert. Prüfung aktualisiert.')).toBeInViewport();
});

it('keeps a sheet open that was opened while a new row was being saved', async () => {
  const answering = Promise.withResolvers<ImportSession>();
  const { askBefore } = showEditor({ '/excel-added-row': () => answering.promise });
  await press('Zeilen der Quelldatei öffnen');
  await press('Fehlende Zeile hinzufügen');
  await userEvent.fill(field('A · CableId'), 'K-2');
  await userEvent.fill(field('Grund für das Hinzufügen'), 'fehlte');
  await press('Speichern und prüfen');
  askBefore.mockImplementation((step) => step());
  await page.getByLabelText('Blatt').selectOptions('SpliceMap');
  await page.getByText('Zeile 3 · K-1').click();
  await press('B · Designation HK 1');
  await userEvent.fill(field('Neuer Wert'), 'HK 7');
  answering.resolve(next);
  await expect.element(page.getByText('Zeile gespeichert, Import erneut geprüft.')).toBeInViewport();
  await expect.element(field('Neuer Wert')).toHaveValue('HK 7');
});

it('keeps the input in a cell while an added row is being removed', async () => {
  const answering = Promise.withResolvers<ImportSession>();
  const added: ExcelRow = { row: 4, cells: { A: 'K-2' } };
  showEditor({
    '/excel-rows': ({ version }) =>
      version === 1 ? { ...rows, rows: [cable, added], addedRows: [{ row: 4 }], totalRows: 2 } : rows,
    '/remove': () => answering.promise,
  });
  await press('Zeilen der Quelldatei öffnen');
  await page.getByText('Zeile 4 · K-2').click();
  await press('Hinzugefügte Zeile entfernen');
  await page.getByText('Zeile 3 · K-1').click();
  await press('B · Designation HK 1');
  await userEvent.fill(field('Neuer Wert'), 'HK 7');
  answering.resolve(next);
  await expect.element(page.getByText('Zeile 4 · K-2')).not.toBeInTheDocument();
  await expect.element(field('Neuer Wert')).toHaveValue('HK 7');
});

it('confirms the rows of a group together, but only with a reason', async () => {
  const waiting = [4, 5, 5].map((row) => atCell('SOURCE_SPLICE_REVIEW_REQUIRED', row));
  const { sent } = showEditor({ '/batch': () => next }, next, { ...session, errors: waiting });
  await page.getByText('Technische Diagnose').click();
  await press('Alle 3 Zeilen gemeinsam bestätigen');
  const confirm = button('3 Zeilen auf CONFIRMED setzen');
  await userEvent.keyboard(' ab ');
  await expect.element(confirm).toBeDisabled();
  await userEvent.keyboard('c');
  await confirm.click();
  await expect.element(page.getByText('Änderung gespeichert. Prüfung aktualisiert.')).toBeInViewport();
  expect(sent[0]?.body).toMatchObject({
    reason: 'ab c',
    edits: [4, 5].map((row) => ({ sheet: 'Cables', row, column: 'B', value: 'CONFIRMED' })),
  });
});

it('discards the reason for a group once that is stored, even if the import was left while it was being saved', async () => {
  const answering = Promise.withResolvers<ImportSession>();
  const errors = [4, 5].map((row) => atCell('SOURCE_SPLICE_REVIEW_REQUIRED', row));
  const editor = showEditor({ '/batch': () => answering.promise }, next, { ...session, errors });
  await page.getByText('Technische Diagnose').click();
  await press('Alle 2 Zeilen gemeinsam bestätigen');
  await userEvent.keyboard('geprüft');
  await press('2 Zeilen auf CONFIRMED setzen');
  await expect.poll(() => editor.sent).toHaveLength(1);
  editor.leave();
  expect(editor.holdsInput()).toBe(true);
  answering.resolve(next);
  await expect.poll(editor.holdsInput).toBe(false);
});

it.each([
  ['one value for the same error', 'In diesen 2 Zeilen speichern', ['K-2', 'K-2']],
  ['the suggestion for each row', '2 Vorschläge bestätigen', ['K-3', 'K-4']],
])(
  'corrects several rows of a task with %s and a reason, and continues with the next task',
  async (_, name, values) => {
    const sourceTrace = [{ sheet: 'Cables', rows: [3, 4, 5], rawValues: ['K-22'] }];
    const groups = [
      { ...testGroup, allowedEditor: 'INFO_ONLY', sourceTrace },
      { ...testGroup, id: 'next', objectRef: { ...testGroup.objectRef, label: 'Nächste Aufgabe' } },
    ] as const;
    const { sent } = showEditor(
      {
        '/engineering-review': ({ version }) => {
          return { ...testReview, version, groups: version === 1 ? groups : groups.slice(1) };
        },
        '/excel-rows': ({ to }) => {
          const row = Number(/row=(\d)/.exec(to)?.[1]);
          const suggestions = row === 5 ? [] : [{ row, column: 'A', value: `K-${row}` }];
          return { ...rows, suggestions, rows: [{ row, cells: { A: row === 5 ? 'K-1' : 'K-22' } }] };
        },
        '/batch': () => next,
      },
      next,
      { ...session, errors: [atCell('REFERENCE_NOT_FOUND', 3)] },
    );
    await page.getByRole('button', { name: 'Zeile öffnen' }).click();
    await page.getByRole('button', { name: /^A · / }).click();
    await field('Neuer Wert').fill('K-2');
    await expect.element(button(name)).toBeDisabled();
    await field('Kommentar zur Korrektur').fill('Verschrieben');
    await press(name);
    await page.getByRole('status').getByRole('button', { name: 'Zurück zur Aufgabe' }).click();
    await expect.poll(() => document.activeElement?.textContent).toContain('Nächste Aufgabe');
    expect(sent.map(({ body }) => body)).toMatchObject([
      { reason: 'Verschrieben', edits: values.map((value, at) => ({ row: at + 3, column: 'A', value })) },
    ]);
  },
);

it('shows the name of a cable only beside its id, not beside the same number in another row', async () => {
  const sourceTrace = [{ sheet: 'Cables', rows: [3, 4], rawValues: [] }];
  const groups = [{ ...testGroup, allowedEditor: 'INFO_ONLY', sourceTrace }] as const;
  showEditor({
    '/engineering-review': () => ({ ...testReview, groups }),
    '/excel-rows': ({ to }) => {
      const [row, cableId, tube] = to.endsWith('row=3') ? [3, '7', '8'] : [4, '8', '7'];
      const referenceLabels = { [cableId]: `HK ${cableId}` };
      return { ...rows, rows: [{ row, cells: { A: cableId, B: tube } }], referenceLabels };
    },
  });
  await page.getByRole('button', { name: 'Zeile öffnen' }).first().click();
  await page.getByText('Zeile 4 · 8').click();
  const cells = () =>
    [...document.querySelectorAll('.import-cells button > span')].map(({ textContent }) => textContent);
  await expect.poll(cells).toEqual(['7 (HK 7)', '8', '8 (HK 8)', '7']);
});

it('does not correct rows together that have the same id', async () => {
  const sourceTrace = [{ sheet: 'Cables', rows: [3, 4], rawValues: ['K-1'] }];
  const groups = [{ ...testGroup, allowedEditor: 'INFO_ONLY', sourceTrace }] as const;
  const repeated = atCell('VALUE_REPEATED', 4);
  showEditor(
    {
      '/engineering-review': () => ({ ...testReview, groups }),
      '/excel-rows': ({ to }) => ({
        ...rows,
        rows: [{ row: Number(/row=(\d)/.exec(to)?.[1]), cells: { A: 'K-1' } }],
      }),
    },
    next,
    { ...session, errors: [{ ...repeated, details: { ...repeated.details, rivalRow: 3 } }] },
  );
  await page.getByRole('button', { name: 'Zeile öffnen' }).click();
  await expect.element(button('Speichern und prüfen')).toBeVisible();
  expect(page.getByRole('button', { name: /^In diesen/ }).elements()).toEqual([]);
});

interface Request {
  readonly to: string;
  /** The version of the import that is shown. */
  readonly version: number;
}

/**
 * `answers` maps the end of a path to its answer. `sessionAfter` is the import that is read after a failed write.
 */
function showEditor(
  answers: Readonly<Record<string, (request: Request) => unknown>>,
  sessionAfter = session,
  first = session,
) {
  const all: typeof answers = {
    '/excel-rows': () => rows,
    [`/${session.sessionId}`]: () => sessionAfter,
    ...answers,
  };
  const unsavedChanges = createUnsavedChanges();
  const askBefore = vi.fn<(step: () => void) => void>();
  const drafts = { store: new Map<string, unknown>(), dirty: new Map<string, boolean>(), shown: new Map() };
  let isLeft = false;
  let { version } = first;
  const show = (shown: ImportSession) => {
    ({ version } = shown);
    server.show(editorOf(shown));
  };
  const editorOf = (shown: ImportSession) => (
    <LeaveGuardContext
      value={{ unsavedChanges, askBefore: (step, holdsInput) => (holdsInput ? askBefore(step) : step()) }}
    >
      <DraftStoreContext value={drafts}>
        {!isLeft && (
          <ImportInputScope sessionId={shown.sessionId}>
            <TestCorrector onUpdated={show}>
              <ExcelErrorEditor session={shown} online onUpdated={show} />
            </TestCorrector>
          </ImportInputScope>
        )}
      </DraftStoreContext>
    </LeaveGuardContext>
  );
  const server = renderWithServer(editorOf(first), (to) => {
    const path = to.split('?')[0] ?? '';
    const answer = Object.entries(all).find(([end]) => path.endsWith(end))?.[1];
    return answer ? answer({ to, version }) : Response.json({ code: 'NOT_FOUND' }, { status: 404 });
  });
  const asked = () =>
    vi.mocked(window.fetch).mock.calls.map(([url, options]) => ({
      to: String(url),
      isCancelled: options?.signal?.aborted ?? false,
    }));
  return {
    sent: server.sent,
    show,
    askBefore,
    asked,
    leave() {
      isLeft = true;
      show(first);
    },
    /** Whether the browser would ask before the page is closed. */
    holdsInput: () => [...drafts.dirty.values()].includes(true),
  };
}

const button = (name: string) => page.getByRole('button', { name, exact: true });
const press = (name: string) => button(name).click();
const field = (name: string) => page.getByLabelText(name);

async function openIssue() {
  await page.getByText('Technische Diagnose').click();
  await press('Zeile öffnen');
}
