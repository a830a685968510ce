import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { ColorChip } from './ColorChip.tsx';

it.each([
  ['RED', '7x14 rot', '7x14 rot', 1],
  ['RED', '', 'Rot', 1],
  ['TEAL', null, 'TEAL', 0],
  [null, 'DN50', 'DN50', 0],
  [null, null, '—', 0],
])('shows the colour %s, written "%s" in the source, as "%s"', async (color, raw, text, dots) => {
  renderForTest(<ColorChip color={color} raw={raw} />);
  await expect.element(page.getByText(text, { exact: true })).toBeVisible();
  expect(document.querySelectorAll('.cable-color-dot')).toHaveLength(dots);
});
