import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../core/ui/renderForTest.ts';
import { TabRow } from './TabRow.tsx';
import '../core/ui/look.css';

it.each([360, 1200])(
  'keeps nine tabs in a single row at a width of %i px, and scrolls to the selected one',
  async (width) => {
    await page.viewport(width, 700);
    const items = Array.from({ length: 9 }, (_, index) => ({
      value: String(index),
      label: `Проверить топологию ${index}`,
    }));
    renderForTest(<TabRow items={items} value="7" onChange={() => {}} />);
    const tabs = page.getByRole('tab');
    await expect.element(tabs.nth(7)).toBeInViewport({ ratio: 1 });
    expect(new Set(tabs.elements().map((tab) => tab.getBoundingClientRect().top)).size).toBe(1);
    expect(document.documentElement.scrollWidth).toBe(width);
  },
);
