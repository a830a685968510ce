import { expect, it } from 'vitest';
import { page as screen } from 'vitest/browser';
import { DataTable } from './DataTable.tsx';
import { renderForTest } from './renderForTest.ts';

it('a click opens a row, unless it ends a selection of text, which the user may want to copy', async () => {
  await screen.viewport(1280, 720);
  const opened: string[] = [];
  renderForTest(
    <DataTable
      rows={[{ id: 'KVz 1', address: 'Lindenallee 1' }]}
      columns={[{ label: 'Adresse', render: ({ address }) => address }]}
      onOpen={({ id }) => opened.push(id)}
    />,
  );
  const address = screen.getByRole('cell', { name: 'Lindenallee 1' });
  await expect.element(address).toBeVisible();
  await address.dropTo(address, { sourcePosition: { x: 2, y: 10 }, targetPosition: { x: 30, y: 10 } });
  expect(window.getSelection()?.toString()).not.toBe('');
  expect(opened).toEqual([]);
  await address.click();
  expect(opened).toEqual(['KVz 1']);
});
