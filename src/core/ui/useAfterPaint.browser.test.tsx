import { expect, it } from 'vitest';
import { renderForTest } from './renderForTest.ts';
import { useAfterPaint } from './useAfterPaint.ts';

const drawn = new Set<string>();

function Costly({ queue }: { readonly queue: readonly number[] }) {
  drawn.add(`${useAfterPaint(queue).length} of ${queue.length}`);
  return null;
}

it('returns a new value only in a later render', async () => {
  const show = renderForTest(<Costly queue={[]} />);
  await expect.poll(() => [...drawn]).toEqual(['0 of 0']);
  show(<Costly queue={[1]} />);
  await expect.poll(() => [...drawn]).toEqual(['0 of 0', '0 of 1', '1 of 1']);
});
