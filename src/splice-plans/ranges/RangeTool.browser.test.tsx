import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { RangeTool } from './RangeTool.tsx';

const check = vi.fn();

function Tool() {
  const write = useServerWrite('fibre');
  return (
    <RangeTool
      {...{ name: 'tool', input: '', isEdited: true, version: 1, check, write }}
      saveLabel="Speichern"
      forgetSent={() => {}}
    >
      <details>
        <summary>Platz</summary>
        <input aria-label="EVS" required />
      </details>
    </RangeTool>
  );
}

it('moves the focus to an empty field in a collapsed section', async () => {
  renderWithServer(<Tool />, () => ({}));
  await page.getByRole('button', { name: 'Zuordnung prüfen' }).click();
  await expect.element(page.getByLabelText('EVS')).toHaveFocus();
  expect(check).not.toHaveBeenCalled();
});
