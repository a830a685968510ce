import { type ComponentProps, useState } from 'react';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { typeFast } from '../../core/ui/typeFast.ts';
import { projectId } from '../editingFixtures.ts';
import { RemoteObjectPicker } from './RemoteObjectPicker.tsx';

const idOf = (digit: number) => `bbbbbbbb-0000-4000-8000-00000000000${digit}`;
const [m1, m2, elsewhere] = [
  { id: idOf(1), label: 'M1 · Hauptstraße 3' },
  { id: idOf(2), label: `INTERNAL-${idOf(2)} · Nordweg 1` },
  { id: idOf(3), label: 'M3 · Ring 9' },
];
const list = page.getByRole('combobox', { name: 'Muffe' });
const search = page.getByRole('searchbox', { name: 'Muffe suchen' });

it('sends one search for text that is typed fast, returns to page 1, and can retry a failed search', async () => {
  let isLost = true;
  const { asked } = showPicker({}, (to) => {
    if (!to.includes('search=M1')) return answer([m1, m2], 60);
    return isLost ? new Response('', { status: 503 }) : answer([m1], 1);
  });
  await page.getByRole('button', { name: 'Muffe suchen' }).click();
  await expect.element(search).toHaveFocus();
  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect.element(page.getByRole('button', { name: 'Zurück' })).toBeEnabled();
  await typeFast(search, 'M1');
  const retry = page.getByRole('button', { name: 'Erneut versuchen' });
  await expect.element(retry).toBeVisible();
  await expect.element(list).toBeDisabled();
  isLost = false;
  await retry.click();
  await expect.element(list).toHaveTextContent(/M1 · Hauptstraße 3$/);
  expect(asked).toEqual(['search=&page=1', 'search=&page=2', 'search=M1&page=1', 'search=M1&page=1']);
});

it('keeps the list and the focus after a choice, and reports the names of the old and the new object', async () => {
  const { asked, onChange, onLabel } = showPicker({ value: elsewhere.id }, () => ({
    ...answer([m1, m2], 2),
    selected: elsewhere,
  }));
  await expect.element(list).toHaveTextContent('Bitte auswählenM3 · Ring 9M1 · Hauptstraße 3Nordweg 1');
  await expect.element(list).toHaveValue(elsewhere.id);
  list.element().focus();
  await list.selectOptions('Nordweg 1');
  await expect.element(list).toHaveValue(m2.id);
  await expect.element(list).toHaveFocus();
  await list.selectOptions('Bitte auswählen');
  expect(onChange.mock.calls).toEqual([[m2.id], [null]]);
  expect(onLabel.mock.calls).toEqual([
    [elsewhere.id, 'M3 · Ring 9'],
    [m2.id, 'Nordweg 1'],
  ]);
  expect(asked).toEqual([`search=&page=1&selectedId=${elsewhere.id}`]);
});

it('lists cassettes only once an EVS is chosen', async () => {
  const { asked, show } = showPicker({ kind: 'EvsCassette' }, () => answer([{ id: idOf(4), label: '1' }], 1));
  await expect.element(list).toBeDisabled();
  show({ kind: 'EvsCassette', parentId: idOf(5) });
  await list.selectOptions('1');
  expect(asked).toEqual([`search=&page=1&parentId=${idOf(5)}`]);
});

type PickerProps = Partial<ComponentProps<typeof RemoteObjectPicker>>;

function showPicker(props: PickerProps, respond: (to: string) => unknown) {
  const asked: string[] = [];
  const onChange = vi.fn<(id: string | null) => void>();
  const onLabel = vi.fn<(id: string, label: string) => void>();
  const picker = (shown: PickerProps) => <Picker {...shown} onChange={onChange} onLabel={onLabel} />;
  const { show } = renderWithServer(picker(props), (to) => {
    asked.push(to.slice(to.indexOf('?') + 1));
    return respond(to);
  });
  return { asked, onChange, onLabel, show: (next: PickerProps) => show(picker(next)) };
}

function Picker({ value: preset = '', onChange, ...props }: PickerProps) {
  const [value, setValue] = useState(preset);
  return (
    <RemoteObjectPicker
      projectId={projectId}
      kind="Muffe"
      title="Muffe"
      {...props}
      value={value}
      onChange={(id) => {
        onChange?.(id);
        setValue(id ?? '');
      }}
    />
  );
}

function answer(items: readonly { id: string; label: string }[], total: number) {
  return { items, total };
}
