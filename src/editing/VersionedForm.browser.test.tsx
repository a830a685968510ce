import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showForTest } from '../core/ui/showForTest.ts';
import { startedVersion } from './startedVersion.ts';
import { VersionedForm } from './VersionedForm.tsx';

const name = page.getByLabelText('Name');

it('sends the version that the user began with, and after a save the next one', async () => {
  const onSave = vi.fn();
  const isDirty = watchDirtyFlag();
  const show = showForTest(makeForm(4, 'idle', onSave));
  await name.click();
  show(makeForm(5, 'idle', onSave));
  await name.fill('x');
  expect(isDirty()).toBe(true);
  await userEvent.keyboard('{Enter}');
  expect(onSave).toHaveBeenLastCalledWith(4);

  show(makeForm(5, 'pending', onSave));
  await expect.element(page.getByRole('form', { includeHidden: true })).toHaveAttribute('aria-busy', 'true');
  show(makeForm(5, 'error', onSave));
  await expect.element(name).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  expect(onSave).toHaveBeenLastCalledWith(4);

  show(makeForm(6, 'pending', onSave));
  await expect.element(name).not.toHaveFocus();
  show(makeForm(6, 'success', onSave));
  await expect.element(name).toHaveFocus();
  expect(isDirty()).toBe(false);
  show(makeForm(7, 'success', onSave));
  await name.fill('xy');
  show(makeForm(8, 'success', onSave));
  await userEvent.keyboard('{Enter}');
  expect(onSave).toHaveBeenLastCalledWith(7);
});

function makeForm(
  version: number,
  status: 'idle' | 'pending' | 'success' | 'error',
  onSave: (version: number) => void,
) {
  return (
    <VersionedForm
      aria-label="Record"
      version={version}
      mutation={{ status }}
      onSubmit={(event) => {
        event.preventDefault();
        onSave(startedVersion(event.currentTarget, version));
      }}
    >
      <label>
        Name <input />
      </label>
    </VersionedForm>
  );
}

function watchDirtyFlag() {
  let isDirty = false;
  window.addEventListener('nrv:dirty', ({ detail }) => {
    isDirty = detail.dirty;
  });
  return () => isDirty;
}
