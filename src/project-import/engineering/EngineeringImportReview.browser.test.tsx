import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { EngineeringInput } from '../../core/contracts/engineeringActions.ts';
import type { EngineeringGroup, EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { EngineeringKvz, EngineeringPop } from '../../core/contracts/engineeringWorkspace.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { testSession } from '../sessionFixture.ts';
import { TestCorrector } from '../wizard/TestCorrector.tsx';
import { EngineeringImportReview } from './EngineeringImportReview.tsx';
import { testGroup, testImpact, testReview, testWorkspace } from './reviewFixtures.ts';

const popTask: EngineeringGroup = {
  ...{ ...testGroup, id: 'pop', allowedEditor: 'POP_EDITOR', allowedActions: ['DEFER_GROUP'] },
  objectRef: { kind: 'POP', id: 'PoP-2', label: 'PoP-01' },
};
const evsTask: EngineeringGroup = {
  ...{ ...testGroup, id: 'evs', allowedActions: ['CONFIRM_REVIEW_GROUP', 'DEFER_GROUP'] },
  objectRef: { kind: 'EVS', id: 'Cables-2', label: 'HK 1' },
};
const [pop] = testWorkspace.pops as [EngineeringPop];
const [cabinet] = testWorkspace.kvzs as [EngineeringKvz];

/** The review after its nth change. */
function atVersion(version: number, change: Partial<EngineeringReview> = {}): EngineeringReview {
  const groups = [popTask, evsTask];
  return { ...testReview, version, modelHash: `hash-${version}`, groups, ...change };
}

/** Shows a review that colleagues can change, with a mocked service that carries out every action. */
function open(first: EngineeringReview, impact = () => testImpact, isAnswered = () => Promise.resolve()) {
  let review = first;
  let online = true;
  const line = { isCut: false };
  const held: (() => void)[] = [];
  const askBefore = vi.fn((step: () => void, holdsInput?: boolean) => {
    if (holdsInput) held.push(step);
    else step();
  });
  // The versions of session and review are independent of each other.
  const sessionOf = () => ({ ...testSession, version: review.version + 40 });
  const screen = () => (
    <LeaveGuardContext value={{ unsavedChanges: createUnsavedChanges(), askBefore }}>
      <TestCorrector onUpdated={() => show(screen())}>
        <EngineeringImportReview
          session={sessionOf()}
          online={online}
          onUpdated={() => show(screen())}
          onOpenRows={() => undefined}
        />
      </TestCorrector>
    </LeaveGuardContext>
  );
  const { sent, show } = renderWithServer(screen(), async (to) => {
    if (to.startsWith('GET')) {
      // Long enough for the page to render without the answer.
      await new Promise((resolve) => setTimeout(resolve, 50));
      if (line.isCut) throw new TypeError('Failed to fetch');
      return to.endsWith('/engineering-review') ? review : sessionOf();
    }
    if (to.endsWith('/undo')) {
      review = { ...atVersion(review.version + 1), history: [] };
      throw new TypeError('the answer gets lost');
    }
    const { dryRun, expectedVersion } = EngineeringInput.parse(sent.at(-1)?.body);
    await isAnswered();
    if (expectedVersion !== review.version) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    if (dryRun) return { dryRun, impact: impact() };
    review = atVersion(review.version + 1, { workspace: review.workspace });
    if (line.isCut) {
      const { summary } = impact();
      const change = { id: 'change-1', version: review.version, summary, timestamp: '', objectLabel: '' };
      review = { ...review, history: [{ ...change, previousErrorCount: 0, nextErrorCount: 0 }] };
      throw new TypeError('the answer gets lost');
    }
    return { dryRun, impact: impact(), session: sessionOf(), review };
  });
  return {
    sent,
    line,
    /** Steps that wait until the user has agreed to discard unsaved input. */
    held,
    change(next: EngineeringReview) {
      review = next;
      show(screen());
    },
    goOffline() {
      online = false;
      show(screen());
    },
  };
}

const button = (name: string) => page.getByRole('button', { name });
const saved = () => page.getByText('Im Entwurf gespeichert');

test('saves a fix that was checked against an older import only if its impact is still the same', async () => {
  let summary = 'confirms 4 positions';
  const { sent, change } = open(atVersion(1), () => ({ ...testImpact, summary }));
  await userEvent.click(button('Wie in Datei bestätigen'));
  await expect.element(page.getByText('confirms 4 positions')).toBeVisible();

  change(atVersion(2));
  summary = 'confirms 5 positions';
  await userEvent.click(button('Bestätigen und speichern'));
  await expect.element(page.getByText('confirms 5 positions')).toBeVisible();
  // A colleague has only confirmed something, which changes the version but not the hash.
  change({ ...atVersion(3), modelHash: 'hash-2' });
  await userEvent.click(button('Bestätigen und speichern'));
  await expect.element(saved()).toBeVisible();
  expect(sent.map(({ body }) => body)).toMatchObject([
    ...[
      { dryRun: true, expectedVersion: 1 },
      { dryRun: true, expectedVersion: 2 },
    ],
    ...[
      { dryRun: true, expectedVersion: 3 },
      { dryRun: false, expectedVersion: 3, groupId: 'evs' },
    ],
  ]);
});

test('keeps the input in an editor while a colleague changes other fields, and while a fix is saved', async () => {
  const { change } = open(atVersion(1));
  await userEvent.click(button('PoP / MFG festlegen'));
  await userEvent.fill(page.getByLabelText('Adresse *'), 'Bahnhofstraße 3');
  const pops = [{ ...pop, number: 'PoP-09', address: 'Bahnhofstraße 2' }];
  change(atVersion(2, { workspace: { ...testWorkspace, pops } }));
  await expect.element(page.getByLabelText('PoP/MFG-Nummer *')).toHaveValue('PoP-09');

  await userEvent.click(button('Wie in Datei bestätigen'));
  await userEvent.click(button('Bestätigen und speichern'));
  await expect.element(saved()).toBeVisible();
  await expect.element(page.getByLabelText('Adresse *')).toHaveValue('Bahnhofstraße 3');
});

test('saves nothing without a network, but still lets the user cancel', async () => {
  const { goOffline } = open(atVersion(1));
  await userEvent.click(button('Wie in Datei bestätigen'));
  await expect.element(button('Bestätigen und speichern')).toBeEnabled();
  goOffline();
  await expect.element(button('Bestätigen und speichern')).toBeDisabled();
  await userEvent.click(button('Abbrechen'));
  await expect.element(page.getByText(testImpact.summary)).not.toBeInTheDocument();
});

test('returns the focus once the change of a colleague has been loaded', async () => {
  const { change } = open(atVersion(1));
  await userEvent.click(button('Wie in Datei bestätigen'));
  const save = button('Bestätigen und speichern');
  await expect.element(save).toBeEnabled();
  save.element().focus();
  change(atVersion(2));
  await expect.element(save).toBeDisabled();
  await expect.element(save).toHaveFocus();
});

test('keeps what the user has typed while a request was in flight', async () => {
  let answering = Promise.withResolvers<void>();
  open(
    atVersion(1),
    () => testImpact,
    () => answering.promise,
  );
  await userEvent.click(button('PoP / MFG festlegen'));
  await userEvent.click(button('Auswirkungen prüfen'));
  await userEvent.fill(page.getByLabelText('Adresse *'), 'Bahnhofstraße 3');
  answering.resolve();
  await expect.element(button('Bestätigen und speichern')).not.toBeInTheDocument();
  await userEvent.click(button('Auswirkungen prüfen'));
  await expect.element(page.getByText(testImpact.summary)).toBeVisible();

  answering = Promise.withResolvers();
  await userEvent.click(button('Bestätigen und speichern'));
  await userEvent.fill(page.getByLabelText('Anmerkung'), 'Schlüssel beim Hausmeister');
  answering.resolve();
  await expect.element(saved()).toBeVisible();
  await expect.element(page.getByLabelText('Anmerkung')).toHaveValue('Schlüssel beim Hausmeister');
});

test('keeps a reason that was edited after sending, when the deferral turns out late to be saved', async () => {
  const { sent, line } = open(atVersion(1));
  const reason = page.getByLabelText('Grund für die Zurückstellung');
  await userEvent.click(button('Zurückstellen').first());
  await userEvent.fill(reason, 'Rückfrage');
  line.isCut = true;
  await userEvent.click(button('Zurückstellung speichern'));
  await expect.element(page.getByRole('alert')).toBeVisible();
  await userEvent.fill(reason, 'Rückfrage beim Bauleiter');
  line.isCut = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByText(testImpact.summary)).toBeVisible();
  await expect.element(reason).toHaveValue('Rückfrage beim Bauleiter');
  expect(sent).toHaveLength(1);
});

test('bases the next fix on the previous one once that turns out to be saved', async () => {
  const { sent, line } = open(atVersion(1));
  await userEvent.click(button('Wie in Datei bestätigen'));
  line.isCut = true;
  await userEvent.click(button('Bestätigen und speichern'));
  await expect.element(page.getByRole('alert')).toBeVisible();
  line.isCut = false;
  await userEvent.click(button('Wie in Datei bestätigen'));
  await expect.element(button('Bestätigen und speichern')).toBeEnabled();
  expect(sent.map(({ body }) => body)).toMatchObject([
    { dryRun: true, expectedVersion: 1 },
    { dryRun: false, expectedVersion: 1 },
    { dryRun: true, expectedVersion: 2, expectedModelHash: 'hash-2' },
  ]);
});

test('keeps an editor open that was opened while a save was in flight', async () => {
  let answering = Promise.resolve();
  open(
    atVersion(1),
    () => testImpact,
    () => answering,
  );
  await userEvent.click(button('PoP / MFG festlegen'));
  await userEvent.click(button('Auswirkungen prüfen'));
  await expect.element(page.getByText(testImpact.summary)).toBeVisible();
  const { promise, resolve } = Promise.withResolvers<void>();
  answering = promise;
  await userEvent.click(button('Bestätigen und speichern'));
  await userEvent.click(page.getByRole('tab', { name: 'Objekte' }));
  await userEvent.click(button('KVz 201'));
  await userEvent.fill(page.getByLabelText('Straße *'), 'Ahornweg');
  resolve();
  await expect.element(saved()).toBeVisible();
  await expect.element(page.getByLabelText('Straße *')).toHaveValue('Ahornweg');
});

test('asks before any unsaved input is discarded', async () => {
  const { held } = open(atVersion(1));
  await userEvent.click(button('PoP / MFG festlegen'));
  await userEvent.click(page.getByRole('tab', { name: 'Objekte' }));
  expect(held).toEqual([]);

  await userEvent.click(button('KVz 201'));
  await userEvent.fill(page.getByLabelText('Straße *'), 'Ahornweg');
  const steps = [button('SCHACHT'), page.getByRole('tab', { name: 'Reserven' }), button('Schließen')];
  for (const [at, step] of steps.entries()) {
    await userEvent.click(step);
    expect(held).toHaveLength(at + 1);
  }
  await expect.element(page.getByLabelText('Straße *')).toHaveValue('Ahornweg');
  held.at(-1)?.();
  await userEvent.click(button('Zurückstellen').first());
  await userEvent.fill(page.getByLabelText('Grund für die Zurückstellung'), 'Rückfrage');
  await userEvent.click(button('Zurückstellen').last());
  await expect.element(page.getByLabelText('Grund für die Zurückstellung')).toHaveValue('Rückfrage');
});

test('closes the form of an object that no longer exists', async () => {
  const { change } = open(atVersion(1));
  await userEvent.click(page.getByRole('tab', { name: 'Objekte' }));
  await userEvent.click(button('KVz 201'));
  await userEvent.fill(page.getByLabelText('Nummer *'), 'KVz 209');
  const kvzs = [{ ...cabinet, id: 'KVz-3', number: 'KVz 202' }];
  change(atVersion(2, { workspace: { ...testWorkspace, kvzs } }));
  await expect.element(button('KVz 202')).toBeVisible();
  await expect.element(page.getByLabelText('Nummer *')).not.toBeInTheDocument();
});

test('treats an undo whose answer was lost as done once the history no longer contains the change', async () => {
  const entry = { id: 'change-1', summary: 'PoP-01 umbenannt', timestamp: '', objectLabel: 'PoP-01' };
  const history = [{ ...entry, version: 1, previousErrorCount: 2, nextErrorCount: 1 }];
  open(atVersion(1, { canUndo: true, history }));
  await userEvent.click(page.getByText('Keine blockierenden Fehler'));
  await userEvent.click(button('Letzte Änderung rückgängig machen'));
  await expect.element(page.getByText('Änderung rückgängig gemacht: PoP-01 umbenannt')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});
