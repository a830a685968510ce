import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from './renderForTest.ts';
import { useInfiniteScroll } from './useInfiniteScroll.ts';

it('shows all rows while the page is printed, and then as many as before', async () => {
  renderForTest(
    <>
      <LongList />
      <LongList />
    </>,
  );
  const countRows = () => page.getByText(/^Row/).elements().length;
  await expect.poll(countRows).toBe(40);
  window.dispatchEvent(new Event('beforeprint'));
  expect(countRows()).toBe(200);
  window.dispatchEvent(new Event('afterprint'));
  expect(countRows()).toBe(40);
});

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
