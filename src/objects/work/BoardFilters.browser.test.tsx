import { useState } from 'react';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import '../../core/ui/look.css';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { texts } from '../../translations/texts.ts';
import { BoardFilters } from './BoardFilters.tsx';
import type { BoardFilters as Filters } from './useWorkBoard.ts';
import './work.css';

function Board() {
  const [filters, setFilters] = useState<Filters>({ search: 'Linden' });
  return (
    <BoardFilters
      filters={filters}
      states={['NOT_STARTED', 'COMPLETED']}
      people={[{ id: '1', name: 'Jonas Beck' }]}
      onChange={setFilters}
    />
  );
}

it.each([
  ['de', 360],
  ['ru', 360],
  ['de', 900],
  ['ru', 1440],
])('in "%s" at %i px, every filter can be reached and none is cut off', async (language, width) => {
  onTestFinished(async () => {
    await texts.changeLanguage('de');
  });
  await texts.changeLanguage(language);
  await page.viewport(width, 800);
  renderForTest(<Board />);
  await expect.element(page.getByRole('searchbox')).toHaveValue('Linden');
  if (width < 900) {
    expect(page.getByRole('combobox').elements()).toEqual([]);
    await page.getByRole('button', { expanded: false }).click();
  }
  const selects = page.getByRole('combobox').elements();
  expect(selects).toHaveLength(4);
  expect(selects.filter(isCut)).toEqual([]);
  await expect.element(page.getByRole('checkbox')).toBeInViewport({ ratio: 1 });
  expect(document.documentElement.scrollWidth).toBe(width);
});

it('shows the number of active filters on its button, even while they are hidden', async () => {
  await page.viewport(390, 800);
  renderForTest(<Board />);
  await page.getByRole('button', { name: 'Status und Sortierung', exact: true }).click();
  await page.getByRole('combobox', { name: 'Objektart' }).selectOptions('Kvz');
  await page.getByRole('checkbox').click();
  const button = page.getByRole('button', { name: 'Status und Sortierung · 2' });
  await button.click();
  await expect.element(button).toHaveTextContent('2');
  await expect.element(page.getByRole('combobox').first()).not.toBeInTheDocument();
});

/** Whether the selected text is cut off. A `<select>` doesn't report that, so its text is measured separately. */
function isCut(select: Element): boolean {
  const { font, paddingLeft, paddingRight } = getComputedStyle(select);
  const pen = document.createElement('canvas').getContext('2d');
  if (!pen || !(select instanceof HTMLSelectElement)) return true;
  pen.font = font;
  const { width } = pen.measureText(select.selectedOptions[0]?.text ?? '');
  return select.clientWidth < width + Number.parseFloat(paddingLeft) + Number.parseFloat(paddingRight);
}
