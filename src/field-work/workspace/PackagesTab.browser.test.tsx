import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import { testId, testObject, testPackage, USER_ID } from '../../offline/testing/workFixtures.ts';
import { PackagesTab } from './PackagesTab.tsx';
import { useFieldAddress } from './useFieldAddress.ts';

const packages = ['Nord', 'Süd'].map((name) => {
  const objects = Array.from({ length: 30 }, (_, at) => [testObject(`${name} ${at + 1}`), {}] as const);
  return testPackage(objects, { project: { id: testId(name), name } });
});

function Tab() {
  const address = useFieldAddress();
  const device = { packages, operations: [], isRead: true, showNow: async () => {} };
  const actions = { isBusy: false, runFieldAction: async () => true };
  return <PackagesTab userId={USER_ID} device={device} address={address} {...actions} />;
}

test('shows the objects of another project from page 1', async () => {
  renderWithLayer(<Tab />, {}, {}, `/offline?project=${testId('Nord')}&page=2`);
  await expect.element(page.getByRole('link', { name: 'Nord 26', exact: true })).toBeVisible();
  await page.getByLabelText('Projekte').selectOptions('Süd');
  await expect.element(page.getByRole('link', { name: 'Süd 1', exact: true })).toBeVisible();
});
