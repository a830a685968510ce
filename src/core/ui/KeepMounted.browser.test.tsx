import { Link, MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { KeepMounted } from './KeepMounted.tsx';
import { renderForTest } from './renderForTest.ts';

test('keeps typed text and restores the focus when the content is available again', async () => {
  const form = showForm();
  await userEvent.fill(page.getByLabelText('Name'), 'half a na');

  form.setAway(true);
  await expect.element(page.getByText('away')).toBeVisible();
  await expect.element(page.getByLabelText('Name')).not.toBeVisible();

  form.setAway(false);
  await expect.element(page.getByLabelText('Name')).toHaveValue('half a na');
  await expect.element(page.getByLabelText('Name')).toHaveFocus();
});

test('doesn’t mount new content behind the notice, and unmounts hidden content when the path changes', async () => {
  const form = showForm(true);
  await expect.element(page.getByText('away')).toBeVisible();
  expect(document.querySelector('input')).toBeNull();

  form.setAway(false);
  await userEvent.fill(page.getByLabelText('Name'), 'typed');
  form.setAway(true);
  await userEvent.click(page.getByText('Elsewhere'));
  await expect.element(page.getByLabelText('Name')).not.toBeInTheDocument();
});

function showForm(startsAway = false) {
  const show = renderForTest(<Form isAway={startsAway} />);
  return { setAway: (isAway: boolean) => show(<Form isAway={isAway} />) };
}

function Form({ isAway }: { readonly isAway: boolean }) {
  return (
    <MemoryRouter>
      <Link to="/elsewhere">Elsewhere</Link>
      <KeepMounted isAway={isAway} notice={<p>away</p>}>
        <label>
          Name <input />
        </label>
      </KeepMounted>
    </MemoryRouter>
  );
}
