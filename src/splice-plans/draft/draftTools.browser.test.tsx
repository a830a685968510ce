/*
 * Runs the draft tools in a browser against `FakeDraft` and checks both what the user sees and
 * what was sent. Each test makes its own draft, whose version starts at 4 and rises by one with
 * each stored write. Another user's changes are simulated by altering the draft after the page has
 * loaded. The tests wait for visible effects, such as the focus returning to the tube, before they
 * compare the requests in `sent`.
 */
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { MuffeSplicePlan, PopSplicePlan } from '../../core/contracts/splicePlans.ts';
import { projectId } from '../../editing/editingFixtures.ts';
import {
  branch,
  cassetteId,
  evsId,
  FakeDraft,
  ownerId,
  planId,
  positionIds,
  trunk,
  tubeIdOf,
} from './draftFixtures.tsx';
import { MappingForm } from './MappingForm.tsx';
import { MuffePlanCables } from './MuffePlanCables.tsx';
import { PopAssignmentEditor } from './PopAssignmentEditor.tsx';

const trunkTube = (number: number) => tubeIdOf(trunk, number);
const branchTube = (number: number) => tubeIdOf(branch, number);
const button = (name: string | RegExp) => page.getByRole('button', { name });
/**
 * Names match as substrings by default, so short ones such as `EVS` need the exact comparison.
 */
const choice = (name: string) => page.getByRole('combobox', { name, exact: true });
const tubeOf = (side: string) =>
  page.getByRole('group', { name: side }).getByRole('combobox', { name: 'Tube' });
/**
 * Locators are resolved anew at each use, so they can be created before anything is rendered.
 */
const [sourceTube, targetTube] = [tubeOf('Ankommend'), tubeOf('Abgehend')];
const addPair = button('Tuben zuordnen');

it('keeps the cables and the note for the next pair, removes used tubes, and focuses the first tube', async () => {
  const { sent } = showMappingForm();
  await choosePair(1, 4);
  await page.getByLabelText('Beschreibung').fill('Ring');
  await addPair.click();
  await expect.element(sourceTube).toHaveFocus();
  // The placeholder is followed directly by tube 2, which shows that tube 1 is no longer offered.
  await expect.element(sourceTube).toHaveTextContent(/^Bitte auswählenHK-Bd 2/);
  // Only the tubes are chosen again, so the second pair can be sent only if the cables were kept.
  await sourceTube.selectOptions('HK-Bd 2 · 12F');
  await targetTube.selectOptions('Bd 5 · 12F');
  await addPair.click();
  await expect.element(sourceTube).toHaveFocus();
  const pairOf = (source: number, target: number) => ({
    sourceTubeId: trunkTube(source),
    targetTubeId: branchTube(target),
    note: 'Ring',
  });
  // The second write carries version 5, so the form has picked up the plan as changed by its own
  // first write.
  expect(sent.map(({ body }) => body)).toEqual([
    { version: 4, pairs: [pairOf(1, 4)] },
    { version: 5, pairs: [pairOf(2, 5)] },
  ]);
});

it('keeps the choices when another user has changed the draft', async () => {
  const { sent, draft } = showMappingForm();
  await choosePair(1, 4);
  // The form still holds version 4, so the next click is refused with a 409.
  draft.version = 8;
  await addPair.click();
  await button('Aktuelle Daten laden').click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(targetTube).toHaveValue(branchTube(4));
  await addPair.click();
  await expect.element(sourceTube).toHaveFocus();
  expect(sent).toMatchObject([{ body: { version: 4 } }, { body: { version: 8 } }]);
});

it('finds a stored pair after a lost answer', async () => {
  const { sent, draft } = showMappingForm();
  await choosePair(1, 4);
  // The pair will be stored, yet the answer is a 503.
  draft.losesAnswer = true;
  await addPair.click();
  await expect.element(sourceTube).toHaveFocus();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // A single request means that the stored pair was found by reading, not by sending it again.
  expect(sent).toHaveLength(1);
});

it('finds a stored splice at a POP after a lost answer, and sends the next one with a new request id', async () => {
  const draft = new FakeDraft([trunk]);
  const { sent } = draft.show('Pop', PopSplicePlan, (plan) => (
    <PopAssignmentEditor projectId={projectId} popId={ownerId} plan={plan} />
  ));
  await choice('Physisches Kabel').selectOptions('HK 7');
  await choice('HK-Bd').selectOptions('HK-Bd 1');
  await choice('EVS').selectOptions('EVS 1');
  await choice('Kassette').selectOptions('1');
  await choice('Position').selectOptions('A · Fasern 1–12');
  draft.losesAnswer = true;
  await button('Speichern').click();
  await expect.element(choice('HK-Bd')).toHaveFocus();

  // With a tube chosen again, the disabled button below cannot be due to a missing tube; the
  // occupied position causes it.
  await choice('HK-Bd').selectOptions('HK-Bd 2');
  await expect.element(choice('Position')).toHaveTextContent(/Fasern 1–12 · Bereits zugewiesen/);
  await expect.element(button('Speichern')).toBeDisabled();
  await choice('Position').selectOptions('B · Fasern 13–24');
  await button('Speichern').click();
  await expect.element(choice('HK-Bd')).toHaveFocus();

  const [first, second] = sent.map(({ body }) => body);
  expect(first).toMatchObject({ version: 4, rows: [[trunkTube(1), evsId, cassetteId, positionIds[0]]] });
  expect(second).toMatchObject({ version: 5, rows: [[trunkTube(2), evsId, cassetteId, positionIds[1]]] });
  // `FakeDraft` ignores a write whose request id it already knows, so a reused id would silently
  // lose the second splice.
  expect(second).not.toHaveProperty('requestId', Object(first).requestId);
});

it('reserves the tubes selected on all pages, except for one that another user has spliced since', async () => {
  const draft = new FakeDraft([trunk]);
  const { sent } = draft.show('Muffe', MuffeSplicePlan, (plan) => (
    <MuffePlanCables projectId={projectId} plan={plan} />
  ));
  // Without the exact comparison, `HK-Bd 1` would also match `HK-Bd 10` and others.
  const box = (number: number) => page.getByRole('checkbox', { name: `HK-Bd ${number}`, exact: true });
  await page.getByText('Tuben und Reserve').click();
  await box(1).click();
  await box(2).click();
  await button('Weiter').click();
  await box(30).click();
  // Another user splices tube 2 while the page still works with version 4, so saving all three
  // tubes is refused.
  draft.taken.set(trunkTube(2), 'ASSIGNED');
  draft.version = 5;
  await button(/Reserve speichern \(3\)/).click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await button('Zurück').click();
  await expect.element(page.getByText('HK-Bd 2 · Zugeordnet')).toBeVisible();
  // Tube 2 has dropped out of the selection, while tube 30 on the other page is still part of it.
  await button(/Reserve speichern \(2\)/).click();
  await expect.element(page.getByText('HK-Bd 1 · Reserve')).toBeVisible();
  expect(sent.at(-1)?.body).toEqual({ version: 5, tubeIds: [trunkTube(1), trunkTube(30)], note: null });
  await expect.element(button(/Reserve speichern \(0\)/)).toBeDisabled();
});

it('asks before removing a cable only if the draft would lose splices', async () => {
  const draft = new FakeDraft([trunk, branch]);
  // Set before rendering, so the first plan already counts 1 assigned and 29 unallocated tubes for
  // the trunk.
  draft.taken.set(trunkTube(1), 'ASSIGNED');
  const { sent } = draft.show('Muffe', MuffeSplicePlan, (plan) => (
    <MuffePlanCables projectId={projectId} plan={plan} />
  ));
  await button('Löschen: HK 7').click();
  const dialog = page.getByRole('dialog');
  await expect.element(dialog).toHaveTextContent(/HK 7.*1 zugeordnet · 0 Reserve · 29 offen/);
  // Cancels the dialog; the exact list of requests at the end shows that nothing was sent for it.
  await userEvent.keyboard('{Escape}');
  await button('Löschen: VK 3').click();
  // Waits until the row is gone, which means that the page has the plan with version 5, needed for
  // the next removal.
  await expect.element(button('Löschen: VK 3')).not.toBeInTheDocument();
  await button('Löschen: HK 7').click();
  await dialog.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.element(button('Löschen: HK 7')).not.toBeInTheDocument();
  const cablePath = `DELETE /api/projects/${projectId}/splice-plans/${planId}/cables`;
  expect(sent).toEqual([
    { to: `${cablePath}/${branch.id}`, body: { version: 4 } },
    { to: `${cablePath}/${trunk.id}`, body: { version: 5 } },
  ]);
});

function showMappingForm() {
  const draft = new FakeDraft([trunk, branch]);
  return {
    draft,
    ...draft.show('Muffe', MuffeSplicePlan, (plan) => <MappingForm projectId={projectId} plan={plan} />),
  };
}

/**
 * In each group the cable comes before the tube, because the tube options depend on the chosen
 * cable. `12F` reflects the `rezizCount` of 12 that `FakeDraft` gives its tubes.
 */
async function choosePair(source: number, target: number) {
  const cableOf = (side: string) =>
    page.getByRole('group', { name: side }).getByRole('combobox', { name: 'Physisches Kabel' });
  await cableOf('Ankommend').selectOptions('HK 7');
  await sourceTube.selectOptions(`HK-Bd ${source} · 12F`);
  await cableOf('Abgehend').selectOptions('VK 3');
  await targetTube.selectOptions(`Bd ${target} · 12F`);
}
