import { createRoot } from 'react-dom/client';
import { Link, MemoryRouter } from 'react-router';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { KeptWhileAway } from './KeptWhileAway.tsx';

test('what was typed outlives the server’s absence, and the user goes on where he was', async () => {
  const form = await showForm();
  await userEvent.fill(page.getByLabelText('Name'), 'half a na');

  await form.setAway(true);
  await expect.element(page.getByText('away')).toBeVisible();
  await expect.element(page.getByLabelText('Name')).not.toBeVisible();

  await form.setAway(false);
  await expect.element(page.getByLabelText('Name')).toHaveValue('half a na');
  await expect.element(page.getByLabelText('Name')).toHaveFocus();
});

test('nothing is mounted behind the notice that did not stand there, nor after the address has changed', async () => {
  const form = await showForm(true);
  await expect.element(page.getByText('away')).toBeVisible();
  expect(document.querySelector('input')).toBeNull();

  await form.setAway(false);
  await userEvent.fill(page.getByLabelText('Name'), 'typed');
  await form.setAway(true);
  await userEvent.click(page.getByText('Elsewhere'));
  await expect.element(page.getByLabelText('Name')).not.toBeInTheDocument();
});

async function showForm(startsAway = false) {
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  onTestFinished(() => {
    root.unmount();
    container.remove();
  });
  const setAway = async (isAway: boolean) =>
    root.render(
      <MemoryRouter>
        <Link to="/elsewhere">Elsewhere</Link>
        <KeptWhileAway isAway={isAway} notice={<p>away</p>}>
          <label>
            Name <input />
          </label>
        </KeptWhileAway>
      </MemoryRouter>,
    );
  await setAway(startsAway);
  return { setAway };
}
