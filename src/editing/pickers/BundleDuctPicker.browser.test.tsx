import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeEnd, projectId } from '../editingFixtures.ts';
import { BundleDuctPicker } from './BundleDuctPicker.tsx';

const place = 'bbbbbbbb-0000-4000-8000-00000000000';

it('shows no bundle without a choice, and clears the duct when the bundle changes', async () => {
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
  const onChange = vi.fn<(id: string | null) => void>();
  const picker = (node: string, value: string | null = null) => (
    <BundleDuctPicker
      projectId={projectId}
      node={{ type: 'SCHACHT', id: node }}
      value={value}
      onChange={onChange}
      keptAs="cable"
    />
  );
  const { show } = renderWithServer(picker(`${place}1`), (to) =>
    listOf(to.includes('/ducts') ? [duct] : bundles),
  );
  const bundleList = page.getByRole('combobox', { name: 'Mikrorohrverband', exact: true });
  const ductList = page.getByRole('combobox', { name: 'Mikrorohr', exact: true });
  await bundleList.selectOptions('Nord 1 · 12 × 7 mm · aaaaaaaa');
  show(picker(`${place}1`, ''));
  await ductList.selectOptions('3 · Blau · 7 mm');
  show(picker(`${place}1`, duct?.id));
  await expect.element(ductList).toHaveValue(duct?.id);
  await bundleList.selectOptions('Nord 2 · 12 × 7 mm · aaaaaaaa');
  expect(onChange.mock.calls).toEqual([[''], [duct?.id], ['']]);

  show(picker(`${place}2`));
  await expect.element(bundleList).toHaveValue('');
  await expect.element(ductList).not.toBeInTheDocument();
});

function listOf(items: readonly unknown[]) {
  return { items, total: items.length, page: 1, pageSize: 25 };
}
