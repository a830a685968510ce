import { expect, it } from 'vitest';
import { page as screen } from 'vitest/browser';
import { PagedSelect } from './PagedSelect.tsx';
import { renderForTest } from './renderForTest.ts';

it('a locked choice can’t be turned to another page, which could clear it', async () => {
  const query = { data: { items: [{ id: 'a' }], total: 60 }, error: null, isFetching: false };
  const field = { label: 'Import', page: 1, value: 'a', onPage() {}, onChange() {} };
  const draw = (isDisabled: boolean) => (
    <PagedSelect
      {...field}
      query={{ ...query, refetch: async () => {} }}
      describe={({ id }) => id}
      isDisabled={isDisabled}
    />
  );
  const show = renderForTest(draw(false));
  const next = screen.getByRole('button', { name: 'Weiter' });
  await expect.element(next).toBeEnabled();
  show(draw(true));
  await expect.element(next).toBeDisabled();
});
