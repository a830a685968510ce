import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { CommittedSelect } from './CommittedSelect.tsx';
import { showForTest } from './showForTest.ts';

const list = page.getByRole('combobox');

it('sends one choice, however many entries the arrow keys pass', async () => {
  const onChange = showChoice();
  await expect.element(list).toBeVisible();
  await userEvent.tab();
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  await expect.element(list).toHaveValue('b');
  expect(onChange.mock.calls).toEqual([]);
  await userEvent.keyboard('{Enter}');
  expect(onChange.mock.calls).toEqual([['b']]);

  await userEvent.keyboard('{ArrowDown}');
  await userEvent.tab();
  expect(onChange.mock.calls).toEqual([['b'], ['c']]);
});

it('sends what is chosen by hand at once, and nothing when the keys lead back', async () => {
  const onChange = showChoice();
  await userEvent.selectOptions(list, 'a');
  expect(onChange.mock.calls).toEqual([['a']]);
  await userEvent.keyboard('{ArrowDown}{ArrowUp}{Enter}');
  expect(onChange.mock.calls).toEqual([['a']]);
});

function showChoice() {
  const onChange = vi.fn<(value: string) => void>();
  showForTest(<Choice onChange={onChange} />);
  return onChange;
}

function Choice({ onChange }: { readonly onChange: (value: string) => void }) {
  const [value, setValue] = useState('');
  return (
    <CommittedSelect
      label="Person"
      value={value}
      onChange={(next) => {
        onChange(next);
        setValue(next);
      }}
    >
      {['', 'a', 'b', 'c'].map((option) => (
        <option key={option} value={option}>
          {option}
        </option>
      ))}
    </CommittedSelect>
  );
}
