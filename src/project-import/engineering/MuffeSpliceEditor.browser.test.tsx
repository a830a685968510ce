import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { EngineeringInput } from '../../core/contracts/engineeringActions.ts';
import type { EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { EngineeringMuffe } from '../../core/contracts/engineeringWorkspace.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { testSession } from '../sessionFixture.ts';
import { TestCorrector } from '../wizard/TestCorrector.tsx';
import type { EditorProps } from './EditorProps.ts';
import { MuffeSpliceEditor } from './MuffeSpliceEditor.tsx';
import { testImpact, testReview, testWorkspace } from './reviewFixtures.ts';

const later = { version: 2, modelHash: 'hash-2' };
const laterSession = { ...testSession, version: 2, normalizedModelHash: 'hash-2' };

function reviewWith(change: Partial<EngineeringMuffe>, tokens = {}): EngineeringReview {
  const muffes = testWorkspace.muffes.map((muffe) => ({ ...muffe, ...change }));
  return { ...testReview, ...tokens, workspace: { ...testWorkspace, muffes } };
}

function showEditor(isAnswered = Promise.resolve()) {
  const onApplied = vi.fn<EditorProps['onApplied']>();
  const editor = (review: EngineeringReview) => (
    <TestCorrector>
      <MuffeSpliceEditor
        session={{ ...testSession, version: review.version }}
        {...{ review, onApplied }}
        online
        onClose={() => undefined}
        muffeId="Muffe-2"
      />
    </TestCorrector>
  );
  let isRefused = false;
  const { sent, show } = renderWithServer(editor(testReview), async () => {
    if (isRefused) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    const { dryRun } = EngineeringInput.parse(sent.at(-1)?.body);
    if (!dryRun) await isAnswered;
    const saved = { session: laterSession, review: { ...testReview, ...later } };
    return { dryRun, impact: testImpact, ...(!dryRun && saved) };
  });
  return {
    sent,
    onApplied,
    show: (review: EngineeringReview) => show(editor(review)),
    refuse() {
      isRefused = true;
    },
  };
}

const press = (name: string | RegExp) => userEvent.click(page.getByRole('button', { name }));
const tick = (name: string | RegExp) => userEvent.click(page.getByRole('checkbox', { name }));
const save = () => press('Bestätigen und speichern');

test('saves the rows whose impact was checked, even if they are no longer selected', async () => {
  const { sent, onApplied } = showEditor();
  await expect.element(page.getByRole('button', { name: /bestätigen \(1\)$/ })).toBeEnabled();
  await expect.element(page.getByText('#3 · HK 1 · HK-Bd 3')).toBeVisible();
  await press('Korrigieren #1');
  await userEvent.fill(page.getByLabelText('HK-Bd', { exact: true }), '4');
  await press(/bestätigen \(2\)$/);
  await press('Auswahl aufheben');
  await save();
  await expect.poll(() => onApplied).toHaveBeenCalledOnce();
  const action = {
    kind: 'UPDATE_MUFFE_SPLICES',
    updates: [expect.objectContaining({ row: 2, incomingHkBd: 4 }), expect.objectContaining({ row: 3 })],
  };
  expect(sent.map(({ body }) => body)).toEqual(
    [true, false].map((dryRun) =>
      expect.objectContaining({
        dryRun,
        groupId: 'group:muffe-splice:Muffe-2',
        action: expect.objectContaining(action),
      }),
    ),
  );
  expect(onApplied.mock.lastCall?.[3]).toBe(false);
});

test('keeps unsaved input in the splices when free tubes are saved', async () => {
  const { sent, onApplied } = showEditor();
  await press('Korrigieren #1');
  await userEvent.fill(page.getByLabelText('HK-Bd', { exact: true }), '4');
  await tick('HK-Bd 6');
  await press(/^Als lokale Muffen-Reserve .* \(3\)$/);
  await save();
  await expect.poll(() => onApplied).toHaveBeenCalledOnce();
  expect(sent.at(-1)?.body).toMatchObject({
    action: { kind: 'ALLOCATE_MUFFE_TUBES', mode: 'LOCAL_RESERVE_NO_EVS', tubes: [5, 7, 8] },
  });
  expect(onApplied.mock.lastCall?.[3]).toBe(true);
  await expect.element(page.getByLabelText('HK-Bd', { exact: true })).toHaveValue('4');
});

test('keeps what the user types into a splice while others are being saved', async () => {
  const answering = Promise.withResolvers<void>();
  const { sent, onApplied } = showEditor(answering.promise);
  await press(/bestätigen \(1\)$/);
  await save();
  await expect.poll(() => sent).toHaveLength(2);
  await press('Korrigieren #1');
  await userEvent.fill(page.getByLabelText('HK-Bd', { exact: true }), '4');
  answering.resolve();
  await expect.poll(() => onApplied).toHaveBeenCalledOnce();
  expect(onApplied.mock.lastCall?.[3]).toBe(true);
  await expect.element(page.getByLabelText('HK-Bd', { exact: true })).toHaveValue('4');
});

test('updates everything that the user has not changed when the import changes', async () => {
  const { show } = showEditor();
  await press('Korrigieren #1');
  await userEvent.fill(page.getByLabelText('HK-Bd', { exact: true }), '4');
  const [first, second] = testWorkspace.muffes[0]?.spliceRows ?? [];
  if (!first || !second) throw new Error('No splices');
  show(reviewWith({ spliceRows: [{ ...first, outgoingBd: 7 }] }, later));
  await expect.element(page.getByText('#1 · HK 1 · HK-Bd 4 → VK 201 · Bd 7')).toBeVisible();
  await expect.element(page.getByRole('button', { name: /bestätigen \(1\)$/ })).toBeEnabled();
});

test('keeps the cable whose free tubes a colleague has assigned, with the reason why the user’s choice is refused', async () => {
  const [first] = testWorkspace.muffes[0]?.unallocatedTubes ?? [];
  if (!first) throw new Error('No free tubes');
  const next = { ...first, cableId: 'Cables-3', cableLabel: 'VK 201', tubePrefix: 'Bd', tubes: [1] };
  const { show, refuse } = showEditor();
  show(reviewWith({ unallocatedTubes: [first, next] }));
  refuse();
  await press(/^Als lokale Muffen-Reserve .* \(4\)$/);
  await expect.element(page.getByRole('alert')).toBeVisible();
  show(reviewWith({ unallocatedTubes: [next] }, later));
  const cable = page.getByLabelText('Eingehendes Kabel').first();
  await expect.element(cable).toHaveDisplayValue('HK 1 (96 Fs) — 0 HK-Bd');
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(page.getByRole('button', { name: /^Als lokale Muffen-Reserve/ })).toBeDisabled();
  await userEvent.selectOptions(cable, 'VK 201 (96 Fs) — 1 Bd');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(page.getByRole('checkbox', { name: 'Bd 1', exact: true })).toBeChecked();
});

test('splices free tubes onto another cable, starting from a valid tube number', async () => {
  const { sent } = showEditor();
  await press('Spleiß in der Muffe zuweisen');
  const start = page.getByLabelText('Erster Ziel-Bd');
  await userEvent.fill(start, 'x');
  await press('Auswirkungen prüfen');
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(sent).toEqual([]);
  await userEvent.fill(start, '3');
  await press('Auswirkungen prüfen');
  await expect.element(page.getByText(testImpact.summary)).toBeVisible();
  expect(sent.at(-1)?.body).toMatchObject({
    action: {
      mode: 'SPLICE',
      splices: [{ sourceTube: 5, targetCableId: 'Cables-3', targetTube: 3 }, {}, {}, {}],
    },
  });
  await userEvent.fill(start, '5');
  await expect.element(page.getByText(testImpact.summary)).not.toBeInTheDocument();
});
