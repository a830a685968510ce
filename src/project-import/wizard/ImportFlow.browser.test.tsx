import type { ReactNode } from 'react';
import { Link, Route, Routes } from 'react-router';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { testGroup, testReview } from '../engineering/reviewFixtures.ts';
import { testSession } from '../sessionFixture.ts';
import { testAnalysis } from './analysisFixture.ts';
import { ImportFlow } from './ImportFlow.tsx';

const approved: ImportSession = { ...testSession, status: 'APPROVED' };
const refusal = (status: number, code: string) => Response.json({ code }, { status });

it('shows the import that the address names, even if an earlier one is answered later', async () => {
  const first = Promise.withResolvers<ImportSession>();
  showWizard((to) => {
    if (to.endsWith('/import-1')) return first.promise;
    return to.endsWith('/project-imports') ? { items: [] } : { ...testSession, sessionId: 'import-2' };
  });
  await expect.element(page.getByRole('status')).toBeVisible();
  await goTo('Kein Import');
  await expect.element(page.getByText('Faserkonzept-Datei auswählen')).toBeVisible();
  first.resolve(approved);
  await goTo('Zweiter Import');
  await expect.poll(currentStep).toContain('Excel-Fehler');
});

it('offers to load an import again after a failure, or to return to the upload', async () => {
  let isAway = true;
  showWizard((to) => {
    if (to.endsWith('/project-imports')) return { items: [] };
    return isAway ? refusal(503, 'SERVER_ERROR') : approved;
  });
  await expect.element(page.getByRole('alert')).toBeVisible();
  await button('Upload').click();
  await expect.element(page.getByText('Faserkonzept-Datei auswählen')).toBeVisible();
  await goTo('Erster Import');
  await expect.element(page.getByRole('alert')).toBeVisible();
  isAway = false;
  await button('Erneut versuchen').click();
  await expect.poll(currentStep).toContain('Bestätigung');
});

it.each([
  ['a change by a colleague', () => refusal(409, 'REVIEW_REVISION_STALE'), 'zwischenzeitlich geändert'],
  ['an error page from a gateway', () => new Response('<html>', { status: 502 }), 'Nicht gespeichert'],
  ['a page from a hotspot', () => new Response('<html>'), 'Nicht gespeichert'],
])('refetches the import after %s, and keeps the step and the error', async (_, refuse, text) => {
  let now = testSession;
  const sent = showWizard((to) => {
    if (to.startsWith('GET')) return now;
    if (now.version > 1) return { ...now, status: 'APPROVED' };
    now = { ...testSession, version: 2, normalizedModelHash: 'hash-2' };
    return refuse();
  });
  await button('Bestätigung').click();
  await button('Import freigeben (Approve)').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(text);
  await expect.poll(currentStep).toContain('Bestätigung');
  await button('Import freigeben (Approve)').click();
  await expect.element(page.getByText('Freigegeben')).toBeVisible();
  expect(sent.map(({ body }) => body)).toMatchObject([
    { normalizedModelHash: 'hash-1' },
    { normalizedModelHash: 'hash-2' },
  ]);
});

describe('a separate project', () => {
  const matched = { canApply: false, blockingReasons: [], matchedProjects: [] };
  const matching = { ...testSession, diff: matched };
  const name = page.getByText('Lindenhof Nord', { exact: true });
  const nameField = page.getByLabelText('Name des neuen Projekts');

  async function nameProject() {
    await button('Prüfung & Diff').click();
    await page.getByLabelText('Als eigenes neues Projekt anlegen').click();
    await nameField.fill('Lindenhof Nord ');
    await button('Weiter').click();
    await expect.element(name).toBeVisible();
  }

  it.each([
    ['the name in the file', matched],
    ['the approved name', { ...matched, canApply: true }],
  ])('keeps its name after the approval if the service compares by %s', async (_, diff) => {
    const approvedCopy = { ...matching, status: 'APPROVED', diff };
    let now: ImportSession = matching;
    showWizard((to) => {
      if (to.endsWith('/apply')) return { applied: true, projectId: 'project-1' };
      if (to.endsWith('/approve')) now = approvedCopy;
      return to.endsWith('/diff') ? { diff: now.diff } : now;
    });
    await nameProject();
    await button('Import freigeben (Approve)').click();
    await expect.element(page.getByText('Freigegeben')).toBeVisible();
    await expect.element(name).toBeVisible();
    await button('Projekt erstellen').click();
    await expect.element(page.getByText('Projekt erfolgreich erstellt')).toBeVisible();
    await expect.element(name).toBeVisible();
  });

  it('keeps the name that was sent with the approval, even if the user enters another one later', async () => {
    let now: ImportSession = matching;
    let isAway = false;
    showWizard((to) => {
      if (isAway) return Promise.reject(new TypeError('Failed to fetch'));
      if (to.endsWith('/apply')) return { applied: true, projectId: 'project-1' };
      return to.endsWith('/diff') ? { diff: matched } : now;
    });
    await nameProject();
    isAway = true;
    await button('Import freigeben (Approve)').click();
    await expect.element(page.getByRole('alert')).toBeVisible();
    await button('Prüfung & Diff').click();
    await nameField.fill('Lindenhof Süd');
    await button('Weiter').click();
    await expect.element(page.getByText('Lindenhof Süd')).toBeVisible();

    // The approval was stored, although its answer got lost.
    now = { ...matching, status: 'APPROVED' };
    isAway = false;
    window.dispatchEvent(new Event('online'));
    await expect.element(name).toBeVisible();
    await button('Projekt erstellen').click();
    await expect.element(page.getByText('Projekt erfolgreich erstellt')).toBeVisible();
    await expect.element(name).toBeVisible();
  });
});

it('creates only one project after a double click and after a lost answer', async () => {
  let now = approved;
  let isAway = false;
  const sent = showWizard((to) => {
    if (to.startsWith('GET') && !isAway) return now;
    return Promise.reject(new TypeError('Failed to fetch'));
  });
  const create = button('Projekt erstellen');
  await expect.element(create).toBeEnabled();
  isAway = true;
  const element = create.element();
  if (element instanceof HTMLElement) for (const _ of [1, 2]) element.click();
  await expect.element(page.getByText('Antwort verzögert')).toBeVisible();
  expect(sent).toHaveLength(1);

  // The service has no project yet, so the next attempt is sent with the same idempotency key.
  isAway = false;
  await button('Sitzungsstatus prüfen').click();
  await create.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Nicht gespeichert');
  expect(sent).toHaveLength(2);
  expect(sent[1]?.body).toEqual(sent[0]?.body);

  // The service has finished the first request late.
  now = { ...approved, status: 'APPLIED', projectId: 'project-1' };
  await create.click();
  expect(sent).toHaveLength(2);
  await expect.element(page.getByRole('link', { name: 'Projekt öffnen' })).toBeVisible();
});

it.each([
  ['a broken connection', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['a gateway’s timeout', () => new Response('<html>', { status: 504 })],
])('doesn’t offer to create the project again while it may still be created after %s', async (_, fail) => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  showWizard(async (to) => {
    if (to.startsWith('GET')) return approved;
    await new Promise((resolve) => setTimeout(resolve, 3_000));
    return fail();
  });
  const create = button('Projekt erstellen');
  await create.click();
  await vi.advanceTimersByTimeAsync(3_000);
  await expect.element(button('Sitzungsstatus prüfen')).toBeVisible();
  await vi.advanceTimersByTimeAsync(20_000);
  await expect.element(page.getByText('Antwort verzögert')).toBeVisible();
  await expect.element(create).not.toBeInTheDocument();
  await expect
    .poll(async () => {
      await vi.advanceTimersByTimeAsync(10_000);
      return page.getByRole('alert').query()?.textContent;
    })
    .toContain('Nicht gespeichert');
  await expect.element(create).toBeEnabled();
});

it('keeps offering to create the project once the user has checked that it doesn’t exist', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  showWizard((to) => (to.startsWith('GET') ? approved : new Response('<html>', { status: 504 })));
  const create = button('Projekt erstellen');
  await create.click();
  await button('Sitzungsstatus prüfen').click();
  await expect.element(create).toBeVisible();
  // The wizard still searches for the project in the background.
  await vi.advanceTimersByTimeAsync(20_000);
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(create).toBeEnabled();
});

it('refetches the list of imports after a write to one of them', async () => {
  let errorCount = 2;
  const draft = {
    ...{ sessionId: 'import-1', projectName: 'Lindenhof', sourceFilename: 'Plan.pdf', warningCount: 0 },
    ...{ displayStage: 'NEEDS_REVIEW', createdAt: '', updatedAt: '', counts: { kvzs: 0, muffes: 0 } },
    ...{ canResume: false, canCancel: false, canDelete: false },
  };
  const popNodes = [{ id: 'pop', designation: 'PoP-01', physicalType: 'POP', reviewStatus: 'CONFIRMED' }];
  showWizard((to) => {
    if (to === 'GET /api/project-imports') return { items: [{ ...draft, errorCount }] };
    if (to.startsWith('POST')) errorCount = 1;
    return { ...testAnalysis, sessionId: 'import-1', popNodes };
  });
  await expect.element(page.getByText(/Fehler:\s2/)).toBeVisible();
  await button('Bestätigen').click();
  await expect.element(page.getByText(/Fehler:\s1/)).toBeVisible();
});

it.each([
  ['REVIEW', true],
  ['APPLIED', false],
  ['CANCELLED', false],
])(
  'tells whether the user can defer a task in an import with the status %s: %s',
  async (status, canSettle) => {
    const review = { ...testReview, groups: [{ ...testGroup, allowedActions: ['DEFER_GROUP'] }] };
    showWizard((to) => (to.endsWith('/engineering-review') ? review : { ...testSession, status }));
    await button('Excel-Fehler').click();
    const defer = button('Zurückstellen').first();
    await (canSettle ? expect.element(defer).toBeEnabled() : expect.element(defer).toBeDisabled());
  },
);

it('asks before leaving a step with unsaved input', async () => {
  const askBefore = vi.fn<(step: () => void) => void>();
  showWizard(
    () => testSession,
    (wizard) => (
      <LeaveGuardContext value={{ unsavedChanges: createUnsavedChanges(), askBefore }}>
        {wizard}
      </LeaveGuardContext>
    ),
  );
  await button('Weiter').click();
  expect(askBefore).toHaveBeenCalledOnce();
  await expect.poll(currentStep).toContain('Excel-Fehler');
  askBefore.mock.calls[0]?.[0]();
  await expect.poll(currentStep).toContain('Spleißplan');
});

describe('an import that is left while a change is being undone, and opened again', () => {
  const editable = { ...testGroup, allowedEditor: 'POP_EDITOR' };
  const review = { ...testReview, canUndo: true, groups: [editable] };

  /** Returns after the import was opened again. The change isn't answered until `answer` is called. */
  async function openAgain(isReadSlowly = false) {
    const answering = Promise.withResolvers<void>();
    let now = testSession;
    let readCount = 0;
    const sent = showWizard(
      async (to) => {
        if (to.endsWith('/engineering-review')) return { ...review, version: now.version };
        if (to.endsWith('/project-imports')) return { items: [] };
        if (to.startsWith('GET')) {
          readCount += 1;
          return isReadSlowly && readCount === 2 ? new Promise(() => {}) : now;
        }
        if (!to.endsWith('/undo')) return now;
        await answering.promise;
        now = { ...testSession, version: 2, normalizedModelHash: 'hash-2' };
        return { session: now, review: { ...review, version: 2 }, undoneSummary: '' };
      },
      (wizard) => <DraftStoreProvider owner="office">{wizard}</DraftStoreProvider>,
    );
    await button('Excel-Fehler').click();
    await page.getByRole('tab', { name: /^Objekte/ }).click();
    await button('Letzte Änderung rückgängig machen').click();
    await expect.poll(() => sent).toHaveLength(1);
    await goTo('Woanders');
    await expect.element(button('Excel-Fehler')).not.toBeInTheDocument();
    await goTo('Erster Import');
    await expect.poll(() => readCount).toBe(2);
    return { sent, answer: answering.resolve };
  }

  it('keeps the editor that was opened since', async () => {
    await page.viewport(1200, 900);
    const { answer } = await openAgain();
    await button('PoP / MFG festlegen').click();
    const address = page.getByLabelText('Adresse *');
    await address.fill('Ahornweg 1');
    answer();
    await new Promise((resolve) => setTimeout(resolve, 300));
    await expect.element(address).toHaveValue('Ahornweg 1');
  });

  it.each([
    ['after the import was read', false],
    ['before the import was read', true],
  ])('continues from the stored change if that is answered %s', async (_, isReadSlowly) => {
    const { sent, answer } = await openAgain(isReadSlowly);
    if (!isReadSlowly) await expect.poll(currentStep).toContain('Excel-Fehler');
    answer();
    await expect.poll(currentStep).toContain('Excel-Fehler');
    await new Promise((resolve) => setTimeout(resolve, 300));
    await button('Bestätigung').click();
    await button('Import freigeben (Approve)').click();
    await expect.poll(() => sent[1]?.body).toMatchObject({ normalizedModelHash: 'hash-2' });
  });
});

function showWizard(answer: (to: string) => unknown, inPage = (wizard: ReactNode) => wizard) {
  const wizard = (
    <>
      <Link to="/">Woanders</Link>
      <Link to="/projects/import">Kein Import</Link>
      <Link to="/projects/import/import-1">Erster Import</Link>
      <Link to="/projects/import/import-2">Zweiter Import</Link>
      <Routes>
        <Route path="/projects/import/:sessionId?" element={<ImportFlow />} />
      </Routes>
    </>
  );
  return renderWithServer(inPage(wizard), answer, '/projects/import/import-1').sent;
}

function button(name: string) {
  return page.getByRole('button', { name, exact: true });
}

function goTo(name: string) {
  return page.getByRole('link', { name }).click();
}

function currentStep() {
  return document.querySelector('[aria-current=step]')?.textContent;
}
