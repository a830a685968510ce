import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { EngineeringCable } from '../../core/contracts/engineeringWorkspace.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { testSession } from '../sessionFixture.ts';
import { TestCorrector } from '../wizard/TestCorrector.tsx';
import { CableEditor } from './CableEditor.tsx';
import { testImpact, testReview, testWorkspace } from './reviewFixtures.ts';

/** The review after a colleague has changed its first cable. */
function afterChange(version: number, change: Partial<EngineeringCable>): EngineeringReview {
  const cables = testWorkspace.cables.map((cable, at) => (at === 0 ? { ...cable, ...change } : cable));
  const workspace = { ...testWorkspace, cables };
  return { ...testReview, version, modelHash: `hash-${version}`, workspace };
}

function editorOf(review: EngineeringReview) {
  const session = { ...testSession, version: review.version };
  return (
    <TestCorrector>
      <CableEditor {...{ session, review }} online cableId="Cables-2" onApplied={vi.fn()} onClose={vi.fn()} />
    </TestCorrector>
  );
}

const check = () => page.getByRole('button', { name: 'Auswirkungen prüfen' });
const heldImpact = () => page.getByText(testImpact.summary);

test('updates untouched fields after a change by a colleague, and keeps what the user is typing', async () => {
  const { sent, show } = renderWithServer(editorOf(testReview), () => ({ dryRun: true, impact: testImpact }));
  await userEvent.fill(page.getByLabelText('Länge (m)'), '431,5');
  show(editorOf(afterChange(2, { cableColor: 'blau', designLengthMeters: 400 })));
  await expect.element(page.getByLabelText('Kabelfarbe')).toHaveValue('blau');
  await userEvent.click(check());
  await expect.element(heldImpact()).toBeVisible();
  expect(sent.map(({ body }) => body)).toEqual([
    expect.objectContaining({
      ...{ expectedVersion: 2, expectedModelHash: 'hash-2', groupId: 'group:cable:Cables-2' },
      action: expect.objectContaining({ cableColor: 'blau', designLengthMeters: '431,5' }),
    }),
  ]);
});

test('requires another check after a change to the route or colour, but not after a note', async () => {
  const { sent } = renderWithServer(editorOf(testReview), () => ({ dryRun: true, impact: testImpact }));
  const number = page.getByLabelText('Nummer *');
  await userEvent.click(page.getByRole('button', { name: '+ Neues Objekt hinzufügen (Muffe)' }));
  const changes: readonly (() => Promise<void>)[] = [
    () => userEvent.fill(number, 'M9'),
    () => userEvent.fill(page.getByLabelText('Adresse'), 'Ulmenweg 3'),
    () => userEvent.click(page.getByRole('button', { name: 'Vorhandenes Objekt auswählen' })),
    () => userEvent.selectOptions(page.getByLabelText('Kabelfarbe'), 'rot'),
  ];
  for (const change of changes) {
    await userEvent.click(check());
    await expect.element(heldImpact()).toBeVisible();
    await change();
    await expect.element(heldImpact()).not.toBeInTheDocument();
  }
  await userEvent.click(check());
  await userEvent.fill(page.getByLabelText('Anmerkung (optional)'), 'liegt im Gehweg');
  await userEvent.click(page.getByRole('button', { name: 'Bestätigen und speichern' }));
  await expect
    .poll(() => sent.at(-1)?.body)
    .toMatchObject({
      ...{ dryRun: false, action: { note: 'liegt im Gehweg', cableColor: 'rot' } },
    });
});

test('allows another check of an invalid action as soon as the user has changed anything', async () => {
  const impact = { ...testImpact, valid: false, validationErrors: ['Das steht schon so im Entwurf.'] };
  renderWithServer(editorOf(testReview), () => ({ dryRun: true, impact }));
  await userEvent.click(check());
  await expect.element(page.getByRole('alert')).toHaveTextContent('Das steht schon so im Entwurf.');
  await expect.element(check()).not.toBeInTheDocument();
  await userEvent.fill(page.getByLabelText('Anmerkung (optional)'), 'liegt im Gehweg');
  await expect.element(check()).toBeEnabled();
});

test('shows an end of a type that cannot be chosen, and refuses an invalid length', async () => {
  const review = afterChange(1, { toType: 'POP', toId: 'PoP-2' });
  const { sent } = renderWithServer(editorOf(review), () => ({ dryRun: true, impact: testImpact }));
  const end = page.getByRole('group', { name: 'Punkt B (Ende)' });
  await expect.element(end.getByLabelText('Objekttyp')).toHaveDisplayValue('PoP / MFG');
  await userEvent.fill(page.getByLabelText('Länge (m)'), 'lang');
  await userEvent.click(check());
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(sent).toEqual([]);
});
