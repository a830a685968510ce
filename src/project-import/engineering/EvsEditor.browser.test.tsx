import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { testSession } from '../sessionFixture.ts';
import { TestCorrector } from '../wizard/TestCorrector.tsx';
import type { EditorProps } from './EditorProps.ts';
import { EvsEditor } from './EvsEditor.tsx';
import { testImpact, testReview, testWorkspace } from './reviewFixtures.ts';

const [unit] = testWorkspace.evsUnits;
const withAddedUnit: EngineeringReview = {
  ...testReview,
  workspace: {
    ...testWorkspace,
    evsUnits: [...testWorkspace.evsUnits, ...(unit ? [{ ...unit, id: 'EVS-4', evsNumber: 3 }] : [])],
  },
};

function editorOf(review: EngineeringReview, onApplied: EditorProps['onApplied'] = vi.fn()) {
  return (
    <TestCorrector>
      <EvsEditor
        {...{ session: testSession, review, onApplied }}
        online
        cableId="Cables-2"
        onClose={vi.fn()}
      />
    </TestCorrector>
  );
}

const tube = (number: number) => page.getByRole('group', { name: `HK-Bd ${number} ` }).getByLabelText('EVS');
const button = (name: string) => page.getByRole('button', { name });

test('adds a unit, and reports whether the editor contains other unsaved input', async () => {
  const typed = createUnsavedChanges();
  const heldInput: boolean[] = [];
  const onApplied: EditorProps['onApplied'] = (_session, _review, _impact, keepsInput) => {
    heldInput.push(keepsInput === true && typed.areThere());
  };
  const { sent } = renderWithServer(
    <DirtyFlagContext value={typed.report}>{editorOf(testReview, onApplied)}</DirtyFlagContext>,
    () => ({ dryRun: false, impact: testImpact, session: testSession, review: withAddedUnit }),
  );
  const add = async () => {
    await userEvent.fill(page.getByLabelText('Nummer des neuen EVS'), '3');
    await userEvent.click(button('EVS hinzufügen'));
    await expect.element(page.getByLabelText('Nummer des neuen EVS')).toHaveValue('');
  };
  await userEvent.click(page.getByText('Vorhandene EVS (2)'));
  await add();
  await userEvent.fill(tube(3), '2');
  await add();
  expect(heldInput).toEqual([false, true]);
  await expect.element(tube(3)).toHaveValue('2');
  expect(sent[0]?.body).toMatchObject({ dryRun: false, action: { kind: 'ADD_EVS', evsNumber: 3 } });
  expect(sent[0]?.body).not.toHaveProperty('groupId');
});

test('fills in a suggested distribution, which then has to be checked', async () => {
  const place = { cassetteNumber: 2, positionCode: 'B', reserveStatus: 'ACTIVE' };
  const { sent } = renderWithServer(editorOf(testReview), (to) =>
    to.endsWith('/suggest-evs')
      ? { assignments: [{ ...place, hkBd: 3, evsNumber: 1 }], note: 'HK-Bd 5 bis 8 finden keinen Platz.' }
      : { dryRun: true, impact: testImpact },
  );
  await userEvent.fill(tube(4), '2');
  await userEvent.click(button('Auswirkungen prüfen'));
  await expect.element(page.getByText(testImpact.summary)).toBeVisible();
  await userEvent.click(button('Verteilung vorschlagen (Entwurf)'));
  await expect.element(page.getByText('HK-Bd 5 bis 8 finden keinen Platz.')).toBeVisible();
  await expect.element(page.getByText(testImpact.summary)).not.toBeInTheDocument();
  await expect.element(tube(3)).toHaveValue('1');
  await expect.element(tube(4)).toHaveValue('2');
  await userEvent.click(button('Auswirkungen prüfen'));
  await expect
    .poll(() => sent.at(-1)?.body)
    .toMatchObject({
      ...{ dryRun: true, groupId: 'group:evs:Cables-2' },
      action: { assignments: [{ hkBd: 1 }, { hkBd: 2 }, { ...place, hkBd: 3, evsNumber: 1 }, { hkBd: 4 }] },
    });
});

test('keeps a tube that the user has assigned while the distribution was being suggested', async () => {
  const answer = Promise.withResolvers<unknown>();
  renderWithServer(editorOf(testReview), () => answer.promise);
  await userEvent.fill(tube(3), '2');
  await userEvent.click(button('Verteilung vorschlagen (Entwurf)'));
  await userEvent.fill(tube(4), '7');
  const place = { evsNumber: 1, cassetteNumber: 2, positionCode: 'B', reserveStatus: 'ACTIVE' };
  answer.resolve({ assignments: [3, 4].map((hkBd) => ({ ...place, hkBd })) });
  await expect.element(tube(3)).toHaveValue('1');
  await expect.element(tube(4)).toHaveValue('7');
});

test('requires the fields that a suggestion leaves open, and keeps the reserve status if it contains none', async () => {
  const suggested = [
    { hkBd: '3', evsNumber: '1', cassetteNumber: '2', positionCode: 'B', reserveStatus: null },
    { hkBd: 4, evsNumber: 1, cassetteNumber: 4, reserveStatus: 'ACTIVE' },
  ];
  const { sent } = renderWithServer(editorOf(testReview), (to) =>
    to.endsWith('/suggest-evs') ? { assignments: suggested } : { dryRun: true, impact: testImpact },
  );
  await userEvent.click(button('Verteilung vorschlagen (Entwurf)'));
  const open = page.getByRole('group', { name: 'HK-Bd 4 ' });
  await expect.element(open.getByLabelText('Kassette')).toHaveValue('');
  await expect.element(open.getByLabelText('Position')).toBeInvalid();
  await userEvent.click(button('Auswirkungen prüfen'));
  await expect.element(page.getByRole('alert')).toHaveTextContent('Bitte prüfen Sie Ihre Eingaben.');
  expect(sent).toHaveLength(1);
  await userEvent.selectOptions(open.getByLabelText('Kassette'), '3');
  await userEvent.selectOptions(open.getByLabelText('Position'), 'A');
  await userEvent.click(button('Auswirkungen prüfen'));
  const place = { evsNumber: 1, cassetteNumber: 2, positionCode: 'B', reserveStatus: 'RESERVE' };
  await expect
    .poll(() => sent.at(-1)?.body)
    .toMatchObject({
      action: {
        assignments: [
          ...[{ hkBd: 1 }, { hkBd: 2 }, { hkBd: 3, ...place }],
          { hkBd: 4, evsNumber: 1, cassetteNumber: 3, positionCode: 'A', reserveStatus: 'ACTIVE' },
        ],
      },
    });
});

test('explains that a tube without an EVS number stays where it is, and does not save it', async () => {
  const { sent } = renderWithServer(editorOf(testReview), () => ({ dryRun: true, impact: testImpact }));
  await userEvent.fill(tube(2), '');
  await expect.element(page.getByText(/bleibt HK-Bd 2 auf EVS 1, K1 B/)).toBeVisible();
  await userEvent.click(button('Auswirkungen prüfen'));
  await expect.poll(() => sent.at(-1)?.body).toMatchObject({ action: { assignments: [{ hkBd: 1 }] } });
  await userEvent.fill(tube(2), '2');
  await expect.element(page.getByText(/bleibt HK-Bd 2/)).not.toBeInTheDocument();
});
