import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { MicroductBundle } from '../../core/contracts/bundles.ts';
import { officeUser } from '../../core/contracts/userFixtures.ts';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { testId } from '../../offline/testing/workFixtures.ts';
import { BundleForm } from './BundleForm.tsx';

const ductCount = page.getByLabelText('Rohranzahl');
const markings = page.getByRole('group', { name: /^Mikrorohr \d+$/ });
const markingOf = (duct: number) => page.getByRole('group', { name: `Mikrorohr ${duct}` });

it('keeps the markings of the ducts while the user retypes the number of ducts, and sends only those that are shown', async () => {
  const onSaved = vi.fn();
  const { sent } = renderWithServer(<BundleForm projectId="p" onSaved={onSaved} />, (to) =>
    to.startsWith('GET') ? { items: [], total: 0, page: 1, pageSize: 25 } : {},
  );
  await page.getByLabelText('Bezeichnung').fill(' MRV 9 ');
  await ductCount.fill('16');
  for (const duct of [13, 14, 15]) await markingOf(duct).getByRole('textbox').fill(`Ring ${duct}`);
  await markingOf(14).getByRole('combobox').selectOptions('Blau');
  await ductCount.fill('1');
  await expect.poll(() => markings.elements().length).toBe(0);
  await ductCount.fill('14');
  await expect.element(markingOf(13).getByRole('textbox')).toHaveValue('Ring 13');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect.poll(() => onSaved.mock.calls.length).toBe(1);
  expect(sent.map(({ body }) => body)).toEqual([
    {
      designation: 'MRV 9',
      ductCount: 14,
      diameter: 7,
      note: null,
      locations: [],
      extraMarkings: [
        { color: 'RED', identifier: 'Ring 13' },
        { color: 'BLUE', identifier: 'Ring 14' },
      ],
    },
  ]);
});

it('limits the number of ducts when its field loses the focus, and explains and marks missing and duplicate markings', async () => {
  const { sent } = renderWithServer(<BundleForm projectId="p" onSaved={() => undefined} />, () => ({}));
  const designation = page.getByLabelText('Bezeichnung');
  await ductCount.fill('200');
  await designation.fill('MRV 9');
  await expect.element(ductCount).toHaveValue('128');
  await expect.poll(() => markings.elements().length).toBe(116);
  await ductCount.fill('0');
  await designation.click();
  await expect.element(ductCount).toHaveValue('1');

  await ductCount.fill('15');
  await markingOf(13).getByRole('textbox').fill('Ring');
  await markingOf(14).getByRole('textbox').fill('Ring ');
  await page.getByRole('button', { name: 'Speichern' }).click();
  const alert = page.getByRole('alert');
  await expect.element(alert).toHaveTextContent('Bitte prüfen Sie Ihre Eingaben.');
  await expect.element(alert).toHaveTextContent('Jedes zusätzliche Rohr nach 12 benötigt eine Farbe');
  const marks = markings
    .getByRole('textbox')
    .elements()
    .map((input) => input.ariaInvalid);
  expect(marks).toEqual(['false', 'true', 'true']);
  expect(sent).toEqual([]);
});

it('finds a new bundle after a lost answer, even if many others have the same name', async () => {
  const makeBundle = (at: number): MicroductBundle => ({
    ...{ id: testId(`b${at}`), projectId: testId('p'), designation: 'MRV', ductCount: 12, diameter: 7 },
    ...{ note: null, version: 0, createdAt: new Date().toISOString(), updatedAt: '', locations: [] },
  });
  const bundles = Array.from({ length: 26 }, (_, at) => makeBundle(at));
  const onSaved = vi.fn();
  renderWithServer(<BundleForm projectId="p" onSaved={onSaved} />, (to) => {
    if (to.startsWith('POST')) {
      bundles.push(makeBundle(26));
      throw new TypeError('Failed to fetch');
    }
    if (to.endsWith('/auth/me')) return { user: officeUser, csrfToken: '' };
    return { ...cutPage(bundles, Number(/page=(\d+)/.exec(to)?.[1])), page: 1, pageSize: 25 };
  });
  await page.getByLabelText('Bezeichnung').fill('MRV');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect.poll(() => onSaved.mock.calls.length).toBe(1);
});
