import { useState } from 'react';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from './renderForTest.ts';
import { useOpenLines } from './useOpenLines.ts';

it('lines that the user checks or unchecks stay in place, and lines that a colleague unchecks are unfolded', async () => {
  renderForTest(<Checklist />);
  const open = page.getByRole('status');
  await expect.element(open).toHaveTextContent('A');
  await page.getByRole('checkbox', { name: 'A' }).click();
  await page.getByRole('checkbox', { name: 'B' }).click();
  await expect.element(page.getByRole('checkbox', { name: 'A' })).toBeChecked();
  await expect.element(page.getByRole('checkbox', { name: 'B' })).not.toBeChecked();
  await expect.element(open).toHaveTextContent(/^A$/);
  await page.getByRole('button', { name: 'colleague' }).click();
  await expect.element(open).toHaveTextContent(/^A C$/);
});

function Checklist() {
  const [done, setDone] = useState(['B', 'C']);
  const lines = ['A', 'B', 'C'].map((id) => ({ id, completed: done.includes(id) }));
  const { isOpen, hold } = useOpenLines(lines, 'KVz 1');
  const turn = (id: string) => setDone(done.includes(id) ? done.filter((one) => one !== id) : [...done, id]);
  return (
    <>
      <p role="status">
        {lines
          .filter(isOpen)
          .map(({ id }) => id)
          .join(' ')}
      </p>
      {lines.map((line) => (
        <label key={line.id} onChange={() => hold(line.id)}>
          <input type="checkbox" checked={line.completed} onChange={() => turn(line.id)} />
          {line.id}
        </label>
      ))}
      <button type="button" onClick={() => turn('C')}>
        colleague
      </button>
    </>
  );
}
