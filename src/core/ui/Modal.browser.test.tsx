import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ConfirmDialog } from './ConfirmDialog.tsx';
import { Modal } from './Modal.tsx';
import { renderForTest } from './renderForTest.ts';

it('a dialog keeps the focus while it is open, and returns it when it closes', async () => {
  renderForTest(<Page />);
  const opener = page.getByRole('button', { name: 'Open' });
  await opener.click();
  await expect.element(page.getByRole('dialog', { name: 'Delete?' })).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Abbrechen' })).toHaveFocus();

  const background = document.querySelector('[data-testid="opener"]');
  for (let step = 0; step < 5; step += 1) {
    await userEvent.tab();
    expect(document.activeElement).not.toBe(background);
  }
  await userEvent.keyboard('{Escape}');
  await expect.element(opener).toHaveFocus();
  expect(document.querySelector('dialog')).toBeNull();
});

it('a busy dialog stays open, however often Escape is pressed', async () => {
  const onCancel = vi.fn();
  renderForTest(<ConfirmDialog title="Saving" busy onConfirm={() => {}} onCancel={onCancel} />);
  await expect.element(page.getByRole('dialog')).toBeVisible();
  for (let press = 0; press < 3; press += 1) await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  await page.getByRole('button', { name: 'Abbrechen' }).click({ force: true });
  expect(onCancel).not.toHaveBeenCalled();
});

it('a dialog leaves the focus on its button while the action is running and after it has failed', async () => {
  let fail = () => {};
  const attempt = () =>
    new Promise<void>((resolve) => {
      fail = resolve;
    });
  renderForTest(<Retry attempt={attempt} />);
  const confirm = page.getByRole('button', { name: 'Bestätigen' });
  await confirm.click();
  await expect.element(confirm).toHaveAttribute('aria-disabled', 'true');
  await expect.element(confirm).toHaveFocus();
  fail();
  await expect.element(page.getByText('Failed')).toBeVisible();
  await expect.element(confirm).toHaveFocus();
});

it('a double tap that closes a dialog doesn’t hit the page behind it', async () => {
  const onCoveredClick = vi.fn();
  renderForTest(<Covering onCoveredClick={onCoveredClick} />);
  await page.getByRole('button', { name: 'Bestätigen' }).dblClick();
  expect(document.querySelector('dialog')).toBeNull();
  expect(onCoveredClick).not.toHaveBeenCalled();
  await page.getByRole('button', { name: 'Covered' }).click();
  expect(onCoveredClick).toHaveBeenCalledOnce();
});

it('a double tap that closes a dialog doesn’t hit the page behind it on iPhones either, which report each tap as the first', async () => {
  const onCoveredClick = vi.fn();
  renderForTest(<Covering onCoveredClick={onCoveredClick} />);
  const confirm = page.getByRole('button', { name: 'Bestätigen' });
  await expect.element(confirm).toBeVisible();
  tap(confirm.element(), 200);
  await expect.poll(() => document.querySelector('dialog')).toBeNull();
  const covered = page.getByRole('button', { name: 'Covered' }).element();
  tap(covered, 220);
  expect(onCoveredClick).not.toHaveBeenCalled();
  tap(covered, 300);
  expect(onCoveredClick).toHaveBeenCalledOnce();
});

it.each([
  ['beside it', 300, 0],
  ['half a second later', 200, 500],
])(
  'a double tap on a button doesn’t confirm the dialog that it opens, but a tap %s does',
  async (_, clientX, delay) => {
    const onConfirm = vi.fn();
    renderForTest(<Page onConfirm={onConfirm} />);
    const opener = page.getByTestId('opener');
    await expect.element(opener).toBeVisible();
    tap(opener.element(), 200);
    const confirm = page.getByRole('button', { name: 'Bestätigen' });
    await expect.element(confirm).toBeVisible();
    tap(confirm.element(), 220);
    expect(onConfirm).not.toHaveBeenCalled();
    await new Promise((resolve) => setTimeout(resolve, delay));
    tap(confirm.element(), clientX);
    expect(onConfirm).toHaveBeenCalledOnce();
  },
);

it('a dialog inside a form only submits its own form, and stays open if the user picks no file', async () => {
  const onSubmit = vi.fn();
  const onOuterSubmit = vi.fn();
  const onClose = vi.fn();
  renderForTest(
    <form onSubmit={onOuterSubmit}>
      <Modal title="Edit" onClose={onClose} onSubmit={onSubmit} actions={<button type="submit">Save</button>}>
        <input type="file" aria-label="File" />
        <input aria-label="Name" />
      </Modal>
    </form>,
  );
  await page.getByLabelText('Name').fill('12A07');
  await userEvent.keyboard('{Enter}');
  expect(onSubmit).toHaveBeenCalledOnce();
  expect(onOuterSubmit).not.toHaveBeenCalled();

  // Browsers send this event if the user closes the file picker without a file.
  page
    .getByLabelText('File')
    .element()
    .dispatchEvent(new Event('cancel', { bubbles: true }));
  expect(onClose).not.toHaveBeenCalled();
});

/** Dispatches the events of a tap on an iPhone. */
function tap(element: Element, clientX: number): void {
  element.dispatchEvent(
    new PointerEvent('pointerdown', { pointerType: 'touch', clientX, clientY: 100, bubbles: true }),
  );
  element.dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true, cancelable: true }));
}

function Retry({ attempt }: { readonly attempt: () => Promise<void> }) {
  const [state, setState] = useState<'Asked' | 'Busy' | 'Failed'>('Asked');
  function confirm() {
    setState('Busy');
    void attempt().then(() => setState('Failed'));
  }
  return (
    <ConfirmDialog title="Delete?" busy={state === 'Busy'} onConfirm={confirm} onCancel={() => {}}>
      {state}
    </ConfirmDialog>
  );
}

function Covering({ onCoveredClick }: { readonly onCoveredClick: () => void }) {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      <button type="button" style={{ position: 'fixed', inset: 0, width: '100%' }} onClick={onCoveredClick}>
        Covered
      </button>
      {isOpen && <ConfirmDialog title="Delete?" onConfirm={() => setIsOpen(false)} onCancel={() => {}} />}
    </>
  );
}

function Page({ onConfirm = () => {} }: { readonly onConfirm?: () => void }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button type="button" data-testid="opener" onClick={() => setIsOpen(true)}>
        Open
      </button>
      {isOpen && (
        <ConfirmDialog title="Delete?" onConfirm={onConfirm} onCancel={() => setIsOpen(false)}>
          Gone for good.
        </ConfirmDialog>
      )}
    </>
  );
}
