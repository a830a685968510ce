import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { ColorDot } from './ColorDot.tsx';
import { ColoredName } from './ColoredName.tsx';
import './look.css';
import { renderForTest } from './renderForTest.ts';

it('a name starts beside its colour at every width, even if it wraps', async () => {
  renderForTest(
    <p>
      HK 1 Bahnhofstraße →{' '}
      <ColoredName mark={<ColorDot color="RED" />}>VK 1 Lindenallee Hinterhaus</ColoredName>
    </p>,
  );
  const name = page.getByText('VK 1 Lindenallee Hinterhaus');
  await expect.element(name).toBeVisible();
  const paragraph = document.querySelector('p');
  const lines = new Set<number>();
  for (let width = 60; width <= 480; width += 5) {
    if (paragraph) paragraph.style.width = `${width}px`;
    const rows = name.element().getClientRects();
    const dot = document.querySelector('.cable-color-dot')?.getBoundingClientRect();
    expect(rows[0]?.top, `${width} px`).toBeLessThan(dot?.bottom ?? 0);
    expect(rows[0]?.bottom, `${width} px`).toBeGreaterThan(dot?.top ?? Number.POSITIVE_INFINITY);
    lines.add(rows.length);
  }
  expect([...lines]).toEqual(expect.arrayContaining([1, 2]));
});
