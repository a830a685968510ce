import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../../core/ui/renderWithServer.tsx';
import { projectId } from '../../../editing/editingFixtures.ts';
import { GuardForTest } from '../../../editing/forms/GuardForTest.tsx';
import { changeAddress } from './changeAddress.ts';
import { TechnicalChangesPanel } from './TechnicalChangesPanel.tsx';

const [first, second] = [1, 2].map((number) => ({
  id: `ffffffff-0000-4000-8000-00000000000${number}`,
  version: number,
  mode: 'CORRECT',
  state: 'DRAFT',
  reason: `Grund ${number}`,
  connection: { cableDesignation: `VK ${number}`, lineIdentifier: `K${number}` },
  plans: [],
}));
const comparison = {
  unchanged: 3,
  changed: 0,
  removed: 1,
  added: 0,
  unchangedCompleted: 2,
  changedCompleted: 0,
};
const complete = { planId: 'ffffffff-0000-4000-8000-000000000011', comparison, errors: [] };

const review = page.getByRole('button', { name: 'Änderungen prüfen' });
const apply = page.getByRole('button', { name: 'gemeinsam anwenden' });
const discard = page.getByRole('button', { name: 'Änderung verwerfen' });
const reason = page.getByLabelText('Grund der Korrektur');

it('applies a complete change with its finished splices, and warns of what happens if they aren’t carried over', async () => {
  const { sent } = openChange({ valid: true, plans: [complete], token: 'T' });
  await review.click();
  await expect.element(page.getByText(/Ohne Bestätigung starten alle Aufgaben offen/)).toBeVisible();
  await page.getByLabelText(/unveränderter Spleißungen übernehmen/).click();
  await reason.fill('ab');
  await expect.element(apply).toBeDisabled();
  await reason.fill('abc');
  await apply.click();
  await expect.element(apply).not.toBeInTheDocument();
  expect(sent.at(-1)?.body).toEqual({
    version: 1,
    token: 'T',
    confirmed: true,
    carryUnchanged: true,
    carryReason: 'abc',
  });
});

it('doesn’t apply an incomplete change, and shows what its plans lack', async () => {
  const errors = ['NO_CABLES', 'UNALLOCATED_TUBES', 'NEW_CODE'];
  openChange({ valid: false, plans: [{ ...complete, errors }], token: 'T' });
  await review.click();
  await expect.element(page.getByText('Kein Kabel im Plan enthalten.')).toBeVisible();
  await expect.element(page.getByText('NEW_CODE')).toBeVisible();
  await expect.element(apply).toBeDisabled();
});

it('removes a stale preview', async () => {
  openChange({ valid: true, plans: [complete], token: 'T' }, () =>
    Response.json({ code: 'STALE_WRITE' }, { status: 409 }),
  );
  await review.click();
  await apply.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/inzwischen geändert/);
  await expect.element(apply).not.toBeInTheDocument();
});

it('keeps the error of a refused decision if a colleague was first', async () => {
  let state = 'DRAFT';
  openChange(
    {},
    () => {
      state = 'APPLIED';
      return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    },
    () => ({ ...first, state }),
  );
  await reason.fill('Falsches Kabel');
  await discard.click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.element(page.getByText('Angewendet')).toBeVisible();
  await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  await expect.element(reason).toHaveValue('Falsches Kabel');
});

it('doesn’t carry a typed reason over to another change, and cancels a change only after a confirmation', async () => {
  const { sent } = openChange({});
  await reason.fill('Falsches Kabel');
  // This screen is too narrow to show the list beside the change.
  await page.getByRole('link', { name: 'Technische Änderungen' }).click();
  await page.getByRole('link', { name: /^VK 2/ }).click();
  await expect.element(page.getByText('Grund 2')).toBeVisible();
  await expect.element(reason).toHaveValue('');
  await expect.element(discard).toBeDisabled();

  await reason.fill('Doppelt');
  await discard.click();
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  expect(sent).toEqual([]);
  await discard.click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.poll(() => sent.at(-1)?.body).toEqual({ version: 2, confirmed: true, reason: 'Doppelt' });
});

function openChange(
  preview: object,
  onDecide: () => unknown = () => ({}),
  readFirst: () => unknown = () => first,
) {
  return renderWithServer(
    <GuardForTest>
      <TechnicalChangesPanel projectId={projectId} />
    </GuardForTest>,
    (to) => {
      if (to.endsWith('/preview')) return preview;
      if (/\/(apply|cancel)$/.test(to)) return onDecide();
      if (to.includes('/technical-changes?')) {
        return { items: [first, second], total: 2, page: 1, pageSize: 25 };
      }
      return to.includes(String(second?.id)) ? second : readFirst();
    },
    changeAddress(projectId, first?.id),
  );
}
