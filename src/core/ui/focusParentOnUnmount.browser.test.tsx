import { expect, it } from 'vitest';
import { focusParentOnUnmount } from './focusParentOnUnmount.ts';
import { renderForTest } from './renderForTest.ts';

it('removing a row moves the focus to its list, and removing the last row to the section around the list', async () => {
  const show = renderForTest(list('a', 'b'));
  const hasFocus = (selector: string) => () => document.activeElement?.matches(selector);
  const focusRow = (name: string) =>
    expect
      .poll(() => {
        document.querySelector<HTMLElement>(`[aria-label="${name}"]`)?.focus();
        return hasFocus('button')();
      })
      .toBe(true);

  await focusRow('a');
  show(list('b'));
  await expect.poll(hasFocus('ul')).toBe(true);
  await focusRow('b');
  show(list());
  await expect.poll(hasFocus('section')).toBe(true);
});

function list(...names: readonly string[]) {
  return (
    <section>
      {names.length > 0 && (
        <ul>
          {names.map((name) => (
            <li key={name} ref={focusParentOnUnmount}>
              <button type="button" aria-label={name} />
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}
