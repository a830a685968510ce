import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import { testCable, testPackage } from '../../offline/testing/workFixtures.ts';
import { PackageCables } from './PackageRecords.tsx';

test('lists the cables of a stored project by name, like the server’s page', async () => {
  const cables = ['VK 10', 'HK 1', 'VK 2'].map((name) => testCable(name));
  renderWithLayer(<PackageCables stored={testPackage([], { cables })} />);
  await expect.element(page.getByRole('list')).toHaveTextContent(/HK 1.*VK 2.*VK 10/);
});
