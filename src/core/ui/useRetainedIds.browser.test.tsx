import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from './renderForTest.ts';
import { useRetainedIds } from './useRetainedIds.ts';

it('keeps ids that have dropped out until the list changes', async () => {
  const show = renderForTest(<List open={['a', 'b']} />);
  const retained = page.getByRole('status');
  await expect.element(retained).toHaveTextContent('a b');
  show(<List open={['b', 'c']} />);
  await expect.element(retained).toHaveTextContent('a b c');
  show(<List open={['b']} filter="mine" />);
  await expect.element(retained).toHaveTextContent(/^b$/);
});

function List({ open, filter }: { readonly open: readonly string[]; readonly filter?: string }) {
  return <p role="status">{[...useRetainedIds(open, filter)].join(' ')}</p>;
}
