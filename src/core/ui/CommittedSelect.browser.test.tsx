import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { CommittedSelect } from './CommittedSelect.tsx';
import { renderForTest } from './renderForTest.ts';

const list = page.getByRole('combobox');

it('a select sends a single choice, even if the arrow keys pass several entries', async () => {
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

it('a select sends a choice from its list immediately, and nothing more if the arrow keys return to that choice', async () => {
  const onChange = showChoice();
  await userEvent.selectOptions(list, 'a');
  expect(onChange.mock.calls).toEqual([['a']]);
  await userEvent.keyboard('{ArrowDown}{ArrowUp}{Enter}');
  expect(onChange.mock.calls).toEqual([['a']]);
});

it('a select keeps the focus while its choice is being sent, and accepts no other choice', async () => {
  const choose = vi.fn();
  const show = renderForTest(<SentChoice isSending={false} onChange={choose} />);
  await expect.element(list).toBeVisible();
  await userEvent.tab();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  show(<SentChoice isSending onChange={choose} />);
  await expect.element(list).toHaveAttribute('aria-disabled', 'true');
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.element(list).toHaveFocus();
  await userEvent.tab();
  await expect.element(list).toBeDisabled();
  expect(choose.mock.calls).toEqual([['a']]);
});

function SentChoice({ isSending, onChange }: { readonly isSending: boolean; readonly onChange: () => void }) {
  return (
    <CommittedSelect label="Person" value="" disabled={isSending} onChange={onChange}>
      <option value="">-</option>
      <option value="a">a</option>
    </CommittedSelect>
  );
}

function showChoice() {
  const onChange = vi.fn<(value: string) => void>();
  renderForTest(<Choice onChange={onChange} />);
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
