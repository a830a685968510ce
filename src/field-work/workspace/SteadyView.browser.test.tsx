import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { SteadyView } from './SteadyView.tsx';

test('keeps controls in position when notices appear or disappear with new data', async () => {
  const show = renderForTest(<Page basis={1} notices={1} />);
  const control = page.getByRole('button');
  const topOf = () => control.element().getBoundingClientRect().top;
  await expect.element(control).toBeVisible();
  const top = topOf();
  for (const [basis, notices] of [
    [2, 0],
    [3, 2],
  ] as const) {
    show(<Page basis={basis} notices={notices} />);
    await expect.element(page.getByRole('status')).toHaveTextContent(`${notices}`);
    expect(topOf()).toBe(top);
  }
  // Without new data, the control may move: the user has changed something on the page.
  show(<Page basis={3} notices={4} />);
  await expect.element(page.getByRole('status')).toHaveTextContent('4');
  expect(topOf()).toBe(top + 120);
});

function Page({ basis, notices }: { readonly basis: number; readonly notices: number }) {
  return (
    <SteadyView basis={basis}>
      <div style={{ height: notices * 60 }} />
      <button type="button" style={{ height: '100vh', width: '100%' }}>
        Tick
      </button>
      <p role="status" style={{ height: 2000, overflowAnchor: 'none' }}>
        {notices}
      </p>
    </SteadyView>
  );
}
