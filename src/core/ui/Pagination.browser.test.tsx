import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { page as screen, userEvent } from 'vitest/browser';
import { Pagination } from './Pagination.tsx';
import { renderForTest } from './renderForTest.ts';

it.each([
  { page: 1, total: 26, previous: undefined, next: 2 },
  { page: 2, total: 26, previous: 1, next: undefined },
  { page: 2, total: 60, previous: 1, next: 3 },
  // The list has become shorter while a later page was open.
  { page: 2, total: 25, previous: 1, next: undefined },
  { page: 9, total: 60, previous: 3, next: undefined },
  { page: 4, total: 0, previous: 1, next: undefined },
])(
  'on page $page of $total rows, the pager goes back to $previous and on to $next',
  async ({ page, total, previous, next }) => {
    const onPage = vi.fn();
    renderForTest(<Pagination page={page} total={total} onPage={onPage} />);
    await expect.element(screen.getByText(`Seite ${page}`)).toBeVisible();
    for (const [name, target] of [
      ['Zurück', previous],
      ['Weiter', next],
    ] as const) {
      const button = screen.getByRole('button', { name });
      if (target === undefined) {
        await expect.element(button).toBeDisabled();
      } else {
        await button.click();
        expect(onPage).toHaveBeenLastCalledWith(target);
      }
    }
  },
);

it('a button of the pager keeps the focus on the last page, but does nothing there', async () => {
  renderForTest(<Pages />);
  const next = screen.getByRole('button', { name: 'Weiter' });
  await next.click();
  await expect.element(next).toHaveAttribute('aria-disabled', 'true');
  await userEvent.keyboard('{Enter}');
  await expect.element(screen.getByText('Seite 2')).toBeVisible();
  await expect.element(next).toHaveFocus();
  await userEvent.tab({ shift: true });
  await expect.element(next).toBeDisabled();
});

it('the pager is hidden if the list has a single page', async () => {
  renderForTest(
    <main>
      <Pagination page={1} total={25} onPage={() => {}} />
    </main>,
  );
  await expect.element(screen.getByRole('main')).toBeEmptyDOMElement();
});

function Pages() {
  const [page, setPage] = useState(1);
  return <Pagination page={page} total={26} onPage={setPage} />;
}
