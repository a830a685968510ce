import { useState } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { cutPage, PagedList } from '../../core/ui/PagedList.tsx';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { useAskedPage } from './useAskedPage.ts';

const splices = Array.from({ length: 60 }, (_, index) => ({ id: `splice${index + 1}` }));

it.each([
  ['splice55', 'Seite 3'],
  ['replaced', 'Seite 1'],
])('searches the pages only once for the splice "%s", and then shows "%s"', async (asked, expected) => {
  renderForTest(
    <MemoryRouter initialEntries={[`/#${asked}`]}>
      <Splices />
    </MemoryRouter>,
  );
  await expect.element(page.getByText(expected)).toBeVisible();
  await page.getByRole('button', { name: expected === 'Seite 3' ? 'Zurück' : 'Weiter' }).click();
  await expect.element(page.getByText('Seite 2')).toBeVisible();
});

function Splices() {
  const [shown, setShown] = useState(1);
  const query = { data: cutPage(splices, shown), error: null, isFetching: false };
  useAskedPage(query, shown, setShown);
  return (
    <PagedList query={query} page={shown} onPage={setShown}>
      {(rows) => rows.length}
    </PagedList>
  );
}
