/*
 * Runs the cassette count dialog in a real browser, through its opening button, its stepper and
 * its save button. The cases cover the upper limit, repeated clicks, a count that changes
 * elsewhere and a save that fails. A promise or mock stands in for the server, and rendering again
 * with other props plays the part of fresh data arriving.
 */
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ApiError } from '../core/api/ApiError.ts';
import { renderForTest } from '../core/ui/renderForTest.ts';
import { CassetteCountDialog } from './CassetteCountDialog.tsx';

const edit = page.getByRole('button', { name: 'Bearbeiten' });
const more = page.getByRole('button', { name: 'Kassettenanzahl erhöhen' });
const save = page.getByRole('button', { name: 'Speichern' });
const stale = page.getByText('Die Daten wurden inzwischen geändert');

it('counts up to ten, and saves once however often the button is clicked', async () => {
  // Kept open by hand, so that the test can act while the save is still in flight.
  const saving = Promise.withResolvers<void>();
  const onSave = vi.fn(() => saving.promise);
  renderForTest(<CassetteCountDialog planned={14} installed={8} onSave={onSave} />);
  await edit.click();
  await more.click();
  await more.click();
  // The limit is the smaller of 10 and the 14 planned, so two steps up from 8 reach it.
  await expect.element(more).toBeDisabled();

  const button = save.element();
  // Native clicks follow one another without waiting for a render, so the button's disabled state
  // alone could not stop the second and third.
  if (button instanceof HTMLElement) for (let press = 0; press < 3; press += 1) button.click();
  expect(onSave.mock.calls).toEqual([[10]]);
  // Escape must not close the dialog while the save is pending.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  saving.resolve();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

it.each([
  { planned: 0, installed: 0 },
  { planned: 14, installed: 12 },
])('can’t be opened for $installed of $planned cassettes', async (counts) => {
  // With 0 planned the largest count is 0; with 14 planned it is 10, which the 12 installed
  // exceed.
  renderForTest(<CassetteCountDialog {...counts} onSave={vi.fn()} />);
  await expect.element(edit).toBeDisabled();
});

it('doesn’t replace a count that a colleague has changed', async () => {
  const onSave = vi.fn();
  const show = renderForTest(<CassetteCountDialog planned={8} installed={3} onSave={onSave} />);
  await edit.click();
  await more.click();
  // The record moves from 3 to 6 while the dialog holds an unsaved 4.
  show(<CassetteCountDialog planned={8} installed={6} onSave={onSave} />);
  await expect.element(stale).toBeVisible();
  await expect.element(save).toBeDisabled();
});

it('keeps the count after a failed save, and closes once the record contains it', async () => {
  const onSave = vi.fn().mockRejectedValue(new ApiError(0, 'NETWORK_ERROR'));
  const show = renderForTest(<CassetteCountDialog planned={8} installed={3} onSave={onSave} />);
  await edit.click();
  await more.click();
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(page.getByRole('dialog').getByText('4/8')).toBeVisible();

  // The record now has the 4 that was sent, so the dialog closes without a second save.
  show(<CassetteCountDialog planned={8} installed={4} onSave={onSave} />);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(onSave).toHaveBeenCalledOnce();
});
