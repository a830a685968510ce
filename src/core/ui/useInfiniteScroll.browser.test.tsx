import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from './renderForTest.ts';
import { useInfiniteScroll } from './useInfiniteScroll.ts';

it('an element below the list stays in view with the focus while rows are added above it', async () => {
  renderForTest(<LongList />);
  await expect.element(page.getByText('Row 20')).toBeInTheDocument();
  await userEvent.tab();
  await expect.element(page.getByText('Row 100')).toBeInTheDocument();
  await expect.element(page.getByRole('button')).toHaveFocus();
  await expect.element(page.getByRole('button')).toBeInViewport();
});

function LongList() {
  const [count, watchEnd] = useInfiniteScroll('');
  const rows = Array.from({ length: 100 }, (_, index) => `Row ${index + 1}`);
  return (
    <>
      {rows.slice(0, count).map((row) => (
        <p key={row} style={{ height: 100 }}>
          {row}
        </p>
      ))}
      {count < rows.length && <div ref={watchEnd} />}
      <button type="button">Below</button>
    </>
  );
}
