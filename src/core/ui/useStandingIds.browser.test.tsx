import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { showForTest } from './showForTest.ts';
import { useStandingIds } from './useStandingIds.ts';

it('keeps what was just changed in its place until the list becomes another one', async () => {
  const show = showForTest(<List open={['a', 'b']} />);
  const standing = page.getByRole('status');
  await expect.element(standing).toHaveTextContent('a b');
  show(<List open={['b', 'c']} />);
  await expect.element(standing).toHaveTextContent('a b c');
  show(<List open={['b']} filter="mine" />);
  await expect.element(standing).toHaveTextContent(/^b$/);
});

function List({ open, filter }: { readonly open: readonly string[]; readonly filter?: string }) {
  return <p role="status">{[...useStandingIds(open, filter)].join(' ')}</p>;
}
