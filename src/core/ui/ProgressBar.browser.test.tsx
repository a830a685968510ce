import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { ProgressBar } from './ProgressBar.tsx';
import { renderForTest } from './renderForTest.ts';

it.each([
  [0, '0 %', 0],
  [120, '120 %', 100],
  [null, '—', undefined],
  [Number.NaN, '—', undefined],
])('a progress of %s is shown as %s', async (value, text, bar) => {
  renderForTest(<ProgressBar value={value} label="Work" />);
  await expect.element(page.getByText(text)).toBeVisible();
  expect(document.querySelector('progress')?.value).toBe(bar);
});
