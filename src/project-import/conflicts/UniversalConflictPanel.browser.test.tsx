import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { ConflictSet, RevisionHistoryEntry } from '../../core/contracts/importWorkbook.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { testSession } from '../sessionFixture.ts';
import { TestCorrector } from '../wizard/TestCorrector.tsx';
import { testConflicts } from './conflictFixtures.ts';
import { UniversalConflictPanel } from './UniversalConflictPanel.tsx';

const correction: RevisionHistoryEntry = {
  id: 'change-1',
  action: 'Zelle geändert',
  createdAt: '2026-05-04T08:00:00Z',
  reason: 'Zahlendreher',
  changes: [{ sheet: 'Cables', row: 3, field: 'RezizCount', oldValue: '', newValue: '48' }],
};
const settled: ConflictSet = {
  ...testConflicts,
  conflicts: [],
  summary: { ...testConflicts.summary, totalConflicts: 0 },
};
const later: ImportSession = { ...testSession, version: 2, normalizedModelHash: 'hash-2' };

/**
 * `answers` maps the end of a request's path to its answer. The panel is updated with each new session, as in the
 * wizard.
 */
function showPanel(answers: Readonly<Record<string, () => unknown>>) {
  const panel = (session: ImportSession) => (
    <TestCorrector onUpdated={(updated) => show(panel(updated))}>
      <UniversalConflictPanel
        session={session}
        online
        onUpdated={(updated) => show(panel(updated))}
        onOpenSourceRow={() => undefined}
      />
    </TestCorrector>
  );
  const asked: string[] = [];
  const all = {
    '/conflicts': () => testConflicts,
    '/history': () => ({ entries: [correction] }),
    ...answers,
  };
  const { sent, show } = renderWithServer(panel(testSession), (to) => {
    asked.push(to.slice(to.lastIndexOf('/')));
    return Object.entries(all).find(([end]) => to.endsWith(end))?.[1]();
  });
  return { sent, asked, show: (session: ImportSession) => show(panel(session)) };
}

const open = (name: string) => userEvent.click(page.getByRole('button', { name }));
const reason = () => page.getByLabelText(/^Begründung/);
const apply = () => page.getByRole('button', { name: 'Entscheidung speichern und erneut prüfen' });
const fault = () => Response.json({ error: { code: 'SERVER_ERROR' } }, { status: 500 });

test('assigns free positions, and shows the result within view', async () => {
  const revalidationResult = {
    canApply: true,
    resolvedErrorsCount: 2,
    errorCount: 0,
    warningCount: 1,
    newErrorsCount: 0,
  };
  const { sent, asked, show } = showPanel({
    '/resolve-conflict': () => ({ conflicts: settled, revalidationResult, session: later }),
  });
  await open('EVS-Zuordnung bearbeiten');
  const slot = page.getByLabelText('Freier EVS-Steckplatz').first();
  await userEvent.fill(reason(), 'laut Plan');
  await userEvent.selectOptions(
    slot,
    'EVS 2 · C2 · Pos. A (25–36) · anderes Kabel: VK 202 — physisch unbestätigt',
  );
  await expect.element(apply()).toBeDisabled();
  await userEvent.click(page.getByRole('checkbox'));
  await userEvent.click(apply());

  await expect.element(page.getByText(/^Neu geprüft: 2 Fehler behoben/)).toBeInViewport();
  expect(sent).toEqual([
    {
      to: expect.stringMatching(/^POST .*\/import-1\/resolve-conflict$/),
      body: expect.objectContaining({
        expectedVersion: 1,
        expectedModelHash: 'hash-1',
        actionKind: 'ASSIGN_POP_SPLICE',
        reason: 'laut Plan',
        confirmUnverifiedEvsChange: true,
        assignments: [
          expect.objectContaining({ evsId: 'EVS-3', popId: 'PoP-2', hkBd: 3 }),
          expect.objectContaining({ evsId: 'EVS-2', rezizStart: 37, hkBd: 4 }),
        ],
      }),
    },
  ]);
  await expect.element(page.getByText(/^Alle Konflikte sind gelöst/)).toBeVisible();
  await expect.poll(() => asked.filter((end) => end === '/history')).toHaveLength(2);
  expect(asked.filter((end) => end === '/conflicts')).toHaveLength(1);

  // The banner's numbers may be stale after any further change, so the banner disappears.
  show({ ...later, version: 3 });
  await expect.element(page.getByText(/^Neu geprüft/)).not.toBeInTheDocument();
});

test('treats a decision whose answer was lost as saved once the history contains it', async () => {
  const made = { ...correction, id: 'change-2', actionKind: 'CONFIRM_EXISTING', reason: 'geprüft' } as const;
  let isMade = false;
  showPanel({
    '/conflicts': () => (isMade ? settled : testConflicts),
    '/history': () => ({ entries: isMade ? [made, correction] : [correction] }),
    '/import-1': () => later,
    '/resolve-conflict'() {
      isMade = true;
      throw new TypeError('Failed to fetch');
    },
  });
  await open('Werte bestätigen');
  await userEvent.fill(reason(), 'geprüft');
  await userEvent.click(apply());
  await expect.element(page.getByText(/^Neu geprüft/)).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test.each([
  ['deferred', testConflicts, true],
  ['resolved', settled, false],
])(
  'keeps a reason that was edited after sending, when its conflict turns out late to be %s',
  async (_, then, canSend) => {
    const made = { ...correction, id: 'change-2', actionKind: 'DEFER_REVIEW', reason: 'Ortstermin' } as const;
    let isMade = false;
    let isAway = false;
    const answer = (value: unknown) => (isAway ? Promise.reject(new TypeError('Failed to fetch')) : value);
    const { sent } = showPanel({
      '/conflicts': () => answer(isMade ? then : testConflicts),
      '/history': () => answer({ entries: isMade ? [made, correction] : [correction] }),
      '/import-1': () => answer(isMade ? later : testSession),
      '/resolve-conflict'() {
        [isMade, isAway] = [true, true];
        return answer(undefined);
      },
    });
    await open('Später prüfen');
    await userEvent.fill(reason(), 'Ortstermin');
    await userEvent.click(apply());
    await expect.element(page.getByRole('alert').first()).toBeVisible();
    await userEvent.fill(reason(), 'Ortstermin am Montag');
    isAway = false;
    window.dispatchEvent(new Event('online'));
    await expect.element(page.getByText(/^Neu geprüft/)).toBeVisible();
    await expect.element(reason()).toHaveValue('Ortstermin am Montag');
    await expect.poll(() => apply().element().hasAttribute('disabled')).toBe(!canSend);
    expect(sent).toHaveLength(1);
    await open('Eingabe verwerfen');
    await expect.element(reason()).not.toBeInTheDocument();
  },
);

test('keeps the input while the import changes, but not a position that has been taken', async () => {
  let conflicts = testConflicts;
  const { sent, show } = showPanel({ '/conflicts': () => conflicts });
  await open('EVS-Zuordnung bearbeiten');
  const slot = (at: number) => page.getByLabelText('Freier EVS-Steckplatz').nth(at);
  await userEvent.fill(reason(), 'laut Plan');
  await userEvent.selectOptions(slot(0), 'EVS 1 · C2 · Pos. B (37–48)');

  conflicts = { ...testConflicts, freeEvsSlots: testConflicts.freeEvsSlots.slice(2) };
  show(later);
  await expect.element(slot(0)).toHaveValue('');
  await expect.element(slot(1)).toHaveValue('');
  await expect.element(reason()).toHaveValue('laut Plan');
  await userEvent.click(apply());
  await expect.element(page.getByText(/^Wählen Sie für jedes Modul/)).toBeVisible();
  expect(sent).toEqual([]);
});

test('asks before another decision replaces one with unsaved input', async () => {
  const askBefore = vi.fn<(step: () => void, holdsInput?: boolean) => void>((step, holdsInput) => {
    if (!holdsInput) step();
  });
  renderWithServer(
    <LeaveGuardContext value={{ unsavedChanges: createUnsavedChanges(), askBefore }}>
      <TestCorrector>
        <UniversalConflictPanel
          session={testSession}
          online
          onUpdated={() => undefined}
          onOpenSourceRow={() => undefined}
        />
      </TestCorrector>
    </LeaveGuardContext>,
    (to) => (to.endsWith('/history') ? { entries: [] } : testConflicts),
  );
  await open('Werte bestätigen');
  await open('Später prüfen');
  const title = page.getByRole('heading', { name: /^Entscheidung zurückstellen/ });
  await expect.element(title).toHaveFocus();
  await userEvent.fill(reason(), 'Ortstermin');
  await open('Werte bestätigen');
  await expect.element(title).toBeVisible();
  expect(askBefore).toHaveBeenLastCalledWith(expect.any(Function), true);
});

test.each([
  ['/conflicts', 'Zahlendreher'],
  ['/history', 'Später prüfen'],
])('shows the rest of the panel if %s fails, and can load the missing part again', async (lost, rest) => {
  let answer: () => unknown = fault;
  showPanel({ [lost]: () => answer() });
  await expect.element(page.getByText(rest)).toBeVisible();
  answer = () => (lost === '/history' ? { entries: [correction] } : testConflicts);
  await userEvent.click(page.getByRole('button', { name: 'Erneut versuchen' }));
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(page.getByText('Zahlendreher')).toBeVisible();
  await expect.element(page.getByText('Später prüfen')).toBeVisible();
});

test('explains why a workbook with several POPs is blocked', async () => {
  const pops = [
    { id: 'PoP-2', number: 'PoP-01', physicalType: 'POP' as const, address: 'Bahnhofstraße 1' },
    { id: 'PoP-3', number: 'MFG-02', physicalType: 'MFG' as const },
  ];
  showPanel({ '/conflicts': () => ({ ...settled, multiPopBlocked: true, detectedPops: pops }) });
  await expect.element(page.getByText(/wurden 2 PoP\/MFG-Knoten erkannt/)).toBeVisible();
  await expect.element(page.getByText('PoP-01 (POP) — Bahnhofstraße 1')).toBeVisible();
  await expect.element(page.getByText(/Freie EVS-Plätze/)).not.toBeInTheDocument();
});
