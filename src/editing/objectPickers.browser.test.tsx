import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { showWithServer } from '../core/ui/showWithServer.tsx';
import { BundleDuctPicker } from './BundleDuctPicker.tsx';
import { makeEnd, projectId } from './editingFixtures.ts';
import { ObjectTypePicker } from './ObjectTypePicker.tsx';

const place = 'bbbbbbbb-0000-4000-8000-00000000000';

it('names an object without a name of its own by its address, and keeps the name of the chosen one', async () => {
  const all = [
    { id: `${place}1`, number: `INTERNAL-${place}1`, address: 'Hauptstraße 3' },
    { id: `${place}2`, number: 'S 2', address: 'Nordweg 1' },
  ];
  const onChange = vi.fn<(id: string) => void>();
  showWithServer(<ChosenManhole onChange={onChange} />, (to) =>
    to.includes('object-search') ? {} : listOf(to.includes('search=Nord') ? all.slice(1) : all),
  );
  const list = page.getByLabelText('Schacht');
  await expect.element(list).toHaveTextContent('Hauptstraße 3S 2 · Nordweg 1');
  await list.selectOptions('Hauptstraße 3');
  await page.getByLabelText('Suchen').fill('Nord');
  await expect.element(list).toHaveTextContent(/^Bitte auswählenHauptstraße 3S 2 · Nordweg 1$/);
  await expect.element(list).toHaveValue(`${place}1`);
  expect(onChange.mock.calls).toEqual([[`${place}1`]]);
});

it('begins afresh at another place, and clears the duct with its bundle', async () => {
  const { microduct: duct, bundle } = makeEnd();
  const bundles = ['1', '2'].map((end) => ({
    ...bundle,
    id: `${bundle?.id.slice(0, -1)}${end}`,
    designation: `Nord ${end}`,
    projectId,
    ductCount: 12,
    diameter: 7,
    note: null,
    version: 1,
    createdAt: '',
    updatedAt: '',
    locations: [],
  }));
  const onChange = vi.fn<(id: string) => void>();
  const picker = (node: string, value = '') => (
    <BundleDuctPicker
      projectId={projectId}
      node={{ type: 'SCHACHT', id: node }}
      value={value}
      onChange={onChange}
    />
  );
  const { show } = showWithServer(picker(`${place}1`), (to) =>
    listOf(to.includes('/ducts') ? [duct] : bundles),
  );
  const bundleList = page.getByRole('combobox', { name: 'Mikrorohrverband', exact: true });
  const ductList = page.getByRole('combobox', { name: 'Mikrorohr', exact: true });
  await bundleList.selectOptions('Nord 1 · 12 × 7 mm · aaaaaaaa');
  await ductList.selectOptions('3 · Blau · 7 mm');
  show(picker(`${place}1`, duct?.id));
  await expect.element(ductList).toHaveValue(duct?.id);
  await bundleList.selectOptions('Nord 2 · 12 × 7 mm · aaaaaaaa');
  expect(onChange.mock.calls).toEqual([[''], [duct?.id], ['']]);

  show(picker(`${place}2`));
  await expect.element(bundleList).toHaveValue('');
  await expect.element(ductList).not.toBeInTheDocument();
});

function ChosenManhole({ onChange }: { readonly onChange: (id: string) => void }) {
  const [value, setValue] = useState('');
  return (
    <ObjectTypePicker
      projectId={projectId}
      type="SCHACHT"
      value={value}
      onChange={(id) => {
        onChange(id);
        setValue(id);
      }}
    />
  );
}

function listOf(items: readonly unknown[]) {
  return { items, total: items.length, page: 1, pageSize: 25 };
}
