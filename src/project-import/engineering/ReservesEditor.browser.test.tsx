/*
 * Checks in a real browser when the reserves editor keeps, drops or sends the input for splicing a
 * reserve. `showEditor` renders it against a simulated server that answers a dry run with an
 * impact, and a real run with a session and a review as well. Tests read the requests from `sent`
 * and the saves from `onApplied`, and call `show` to render again with changed data. Elements are
 * found by their German texts, so a changed translation can fail a test.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { EngineeringInput } from '../../core/contracts/engineeringActions.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { testSession } from '../sessionFixture.ts';
import { TestCorrector } from '../wizard/TestCorrector.tsx';
import type { EditorProps } from './EditorProps.ts';
import { ReservesEditor } from './ReservesEditor.tsx';
import { testImpact, testReview, testWorkspace } from './reviewFixtures.ts';

function showEditor(impact = testImpact) {
  const onApplied = vi.fn<EditorProps['onApplied']>();
  const editor = (review = testReview) => (
    <TestCorrector>
      <ReservesEditor
        session={testSession}
        {...{ review, onApplied }}
        online
        groupId="group:1"
        onClose={() => {}}
      />
    </TestCorrector>
  );
  // The callback may use `sent` although the same statement declares it, because it runs only once
  // a request arrives.
  const { sent, show } = renderWithServer(editor(), () => {
    // Reads the latest request, and throws if its body does not fit the contract, so a malformed
    // action cannot get a normal answer.
    const { dryRun } = EngineeringInput.parse(sent.at(-1)?.body);
    // Spreading `false` adds nothing, so a dry run gets neither session nor review.
    return { dryRun, impact, ...(!dryRun && { session: testSession, review: testReview }) };
  });
  return { sent, onApplied, show: (review: typeof testReview) => show(editor(review)) };
}

const press = (name: string | RegExp) => userEvent.click(page.getByRole('button', { name }));
const impact = () => page.getByText(testImpact.summary);
const conversion = () => page.getByRole('heading', { name: 'Reserve in aktiven Spleiß umwandeln' });

test('discards the impact of splicing a reserve after each change to the form, and when the user cancels', async () => {
  const { sent } = showEditor();
  await press(/^PoP-Reserven/);
  await press('In aktiven Spleiß umwandeln');
  await expect.element(conversion()).toHaveFocus();
  // Stored as functions, so that each change runs in its own round. Cancelling must come last
  // because it closes the form that the others need.
  const changes: readonly (() => Promise<void>)[] = [
    () => userEvent.fill(page.getByLabelText('EVS'), '2'),
    () => userEvent.selectOptions(page.getByLabelText('Kassette'), '3'),
    () => userEvent.selectOptions(page.getByLabelText('Position'), 'B'),
    () => userEvent.click(page.getByRole('button', { name: 'Abbrechen' }).first()),
  ];
  for (const change of changes) {
    // Each round needs a new check, since the change in the round before removed the impact.
    await press('Auswirkungen prüfen');
    await expect.element(impact()).toBeVisible();
    await change();
    await expect.element(impact()).not.toBeInTheDocument();
  }
  // The last request comes from the fourth check, made after three changes. It holds all three
  // values, which shows that dropping an impact leaves the input alone.
  expect(sent.at(-1)?.body).toMatchObject({
    action: { evsNumber: 2, cassetteNumber: 3, positionCode: 'B' },
  });
  // The editor was given `group:1`, but reserve actions must go out without a task.
  expect(sent.at(-1)?.body).not.toHaveProperty('groupId');
  await expect.element(conversion()).not.toBeInTheDocument();
});

test('keeps the input for splicing a reserve while another reserve is confirmed', async () => {
  const { onApplied, show } = showEditor();
  await press('In aktiven Spleiß umwandeln');
  await userEvent.fill(page.getByLabelText('HK-Bd'), '4');
  await press('Reserve bestätigen');
  await press('Bestätigen und speichern');
  // Index 3 is `keepsInput`. It is true because the saved action confirmed a reserve and did not
  // use up the open form's input.
  await expect.poll(() => onApplied.mock.lastCall?.[3]).toBe(true);
  await expect.element(page.getByLabelText('HK-Bd')).toHaveValue('4');

  // Acts out a review in which the reserve being converted is gone. The form closes, while the
  // category stays selected and shows its empty text.
  const reserves = { ...testWorkspace.reserves, unassigned: [] };
  show({ ...testReview, workspace: { ...testWorkspace, reserves } });
  await expect.element(conversion()).not.toBeInTheDocument();
  await expect.element(page.getByText('Keine Reserven in dieser Kategorie.')).toBeVisible();
});

test('keeps the input for splicing a reserve when the user continues with the next reserve', async () => {
  const { onApplied } = showEditor();
  const convertNext = () => press('In aktiven Spleiß umwandeln');
  await convertNext();
  await userEvent.fill(page.getByLabelText('HK-Bd'), '4');
  // Changing the category does not close the form, so the next conversion starts while the first
  // is still open.
  await press(/^Lokale Muffen-Reserven/);
  await convertNext();
  await expect.element(page.getByLabelText('HK-Bd')).toHaveValue('4');
  await press('Abbrechen');
  // The input also survives cancelling. Opening the form again makes the 4 its starting value, and
  // it is still there after the save.
  await convertNext();
  await press('Auswirkungen prüfen');
  await press('Bestätigen und speichern');
  await expect.poll(() => onApplied.mock.calls).toHaveLength(1);
  await expect.element(conversion()).not.toBeInTheDocument();
  await convertNext();
  await expect.element(page.getByLabelText('HK-Bd')).toHaveValue('4');
});

test('asks for each action again whether it may overwrite confirmed data', async () => {
  // The altered impact makes the editor ask for agreement by checkbox before it saves.
  const { onApplied } = showEditor({ ...testImpact, touchesConfirmedAssignments: true });
  const agreement = page.getByRole('checkbox');
  await press('Reserve bestätigen');
  await userEvent.click(agreement);
  await press('In aktiven Spleiß umwandeln');
  await userEvent.fill(page.getByLabelText('HK-Bd'), '4');
  await press('Auswirkungen prüfen');
  // Agreement given for confirming a reserve must not carry over to a conversion.
  await expect.element(agreement).not.toBeChecked();

  await userEvent.click(agreement);
  // Only the input changes here, not the kind of action or the reserve, so the agreement is
  // expected to last through the next check.
  await userEvent.fill(page.getByLabelText('HK-Bd'), '5');
  await press('Auswirkungen prüfen');
  await expect.element(agreement).toBeChecked();
  await press('Bestätigen und speichern');
  await expect.poll(() => onApplied.mock.calls).toHaveLength(1);
  await press('Reserve bestätigen');
  await expect.element(agreement).not.toBeChecked();
});
