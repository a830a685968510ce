import { useContext, useState } from 'react';
import { createMemoryRouter, Link, Outlet, RouterProvider } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { DirtyFlagContext, useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useOpenWrite } from '../writing/openWrites.ts';
import { DraftStoreProvider } from './DraftStoreProvider.tsx';
import { LeaveGuardContext } from './LeaveGuardContext.ts';
import { UnsavedChangesGuard } from './UnsavedChangesGuard.tsx';
import { useGuardedPart } from './useGuardedPart.ts';
import { useHeldWhileDirty } from './useHeldWhileDirty.ts';
import { useKeptInput } from './useKeptInput.ts';

const steps = vi.fn();

test('a form with unsaved input is only left if the user agrees', async () => {
  openForm();
  await userEvent.fill(page.getByLabelText('Name'), 'half');

  await userEvent.click(page.getByText('Elsewhere'));
  await userEvent.click(page.getByRole('button', { name: 'Weiter bearbeiten' }));
  await expect.element(page.getByLabelText('Name')).toHaveValue('half');

  await userEvent.click(page.getByText('Elsewhere'));
  await userEvent.click(page.getByRole('button', { name: 'Änderungen verwerfen' }));
  await expect.element(page.getByText('another screen')).toBeVisible();
});

test('an action that would discard input asks first, and a form that stays open remains guarded', async () => {
  openForm();
  expect(canLeavePage()).toBe(true);
  await userEvent.fill(page.getByLabelText('Name'), 'half');
  expect(canLeavePage()).toBe(false);

  await userEvent.click(page.getByText('Another photo'));
  expect(steps).not.toHaveBeenCalled();
  await userEvent.click(page.getByRole('button', { name: 'Änderungen verwerfen' }));
  expect(steps).toHaveBeenCalledOnce();
  expect(canLeavePage()).toBe(false);
});

test('a list shows its next rows without asking if only another part of the page has unsaved input', async () => {
  openForm();
  await userEvent.fill(page.getByLabelText('Name'), 'half');
  await userEvent.click(page.getByText('Next rows'));
  expect(steps).toHaveBeenCalledOnce();

  await userEvent.fill(page.getByLabelText('Row'), 'half');
  await userEvent.click(page.getByText('Next rows'));
  await userEvent.click(page.getByRole('button', { name: 'Weiter bearbeiten' }));
  expect(steps).toHaveBeenCalledOnce();
});

test.each(['Close rows', 'Load other rows'])(
  'input is restored when its form is opened again, unless the user discards it after clicking “%s”',
  async (step) => {
    openForm();
    const row = page.getByLabelText('Row');
    await userEvent.fill(row, 'half');
    await userEvent.click(page.getByText('Put away'));
    await userEvent.click(page.getByText('Open row'));
    await expect.element(row).toHaveValue('half');
    await userEvent.click(page.getByText(step));
    await userEvent.click(page.getByRole('button', { name: 'Änderungen verwerfen' }));
    await expect.element(row).not.toBeInTheDocument();
    await userEvent.click(page.getByText('Open row'));
    await expect.element(row).toHaveValue('');
  },
);

test('searching a list or turning its pages doesn’t ask about unsaved input, but Back does', async () => {
  const router = openForm();
  await userEvent.fill(page.getByLabelText('Name'), 'half');
  await userEvent.click(page.getByText('Next page'));
  await expect.poll(() => router.state.location.search).toBe('?page=2');
  await userEvent.click(page.getByText('Search'));
  await expect.poll(() => router.state.location.search).toBe('?page=1&search=x');
  await router.navigate(-1);
  await userEvent.click(page.getByRole('button', { name: 'Weiter bearbeiten' }));
  await expect.element(page.getByLabelText('Name')).toHaveValue('half');
});

test('input typed after a discard is guarded again if its form has stayed open', async () => {
  const router = openForm();
  const row = page.getByLabelText('Row');
  await userEvent.click(page.getByText('Next page'));
  await userEvent.fill(row, 'half');
  await router.navigate(-1);
  await userEvent.click(page.getByRole('button', { name: 'Änderungen verwerfen' }));
  await expect.poll(() => router.state.location.search).toBe('');
  expect(canLeavePage()).toBe(true);

  await userEvent.fill(row, 'new');
  expect(canLeavePage()).toBe(false);
  await userEvent.click(page.getByText('Elsewhere'));
  await userEvent.click(page.getByRole('button', { name: 'Weiter bearbeiten' }));
  await userEvent.click(page.getByText('Put away'));
  expect(canLeavePage()).toBe(false);
});

test('input can’t be discarded while it is being saved, and is kept in case the save fails', async () => {
  openForm();
  const row = page.getByLabelText('Row');
  await userEvent.fill(row, 'half');
  await userEvent.click(page.getByText('Save'));
  await userEvent.click(page.getByText('Close rows'));
  await expect.element(page.getByText('schon unterwegs')).toBeVisible();
  await expect.element(page.getByText('Änderungen verwerfen')).not.toBeInTheDocument();
  await userEvent.click(page.getByRole('button', { name: 'Verlassen' }));
  await userEvent.click(page.getByText('Open row'));
  await expect.element(row).toHaveValue('half');
});

test('a screen isn’t replaced while the user is typing', async () => {
  openForm();
  await userEvent.fill(page.getByLabelText('Name'), 'half');
  await userEvent.click(page.getByText('Server falls silent'));
  await expect.element(page.getByText('from the server')).toBeVisible();

  await userEvent.fill(page.getByLabelText('Name'), '');
  await expect.element(page.getByText('from the device')).toBeVisible();
});

function openForm() {
  steps.mockClear();
  const router = createMemoryRouter([
    {
      element: (
        <UnsavedChangesGuard>
          <DraftStoreProvider>
            <Outlet />
          </DraftStoreProvider>
        </UnsavedChangesGuard>
      ),
      children: [
        { path: '/', element: <Form /> },
        { path: '/elsewhere', element: <p>another screen</p> },
      ],
    },
  ]);
  renderForTest(<RouterProvider router={router} />);
  return router;
}

function Form() {
  const [name, setName] = useState('');
  const [source, setSource] = useState('from the server');
  const { askBefore } = useContext(LeaveGuardContext);
  const [, setPage] = useListPage();
  const [, setSearch] = useSearchParamState('search');
  useDirtyFlag('form', name !== '');
  return (
    <>
      <label>
        Name <input value={name} onChange={({ target }) => setName(target.value)} />
      </label>
      <Link to="/elsewhere">Elsewhere</Link>
      <button type="button" onClick={() => askBefore(steps)}>
        Another photo
      </button>
      <button type="button" onClick={() => setSource('from the device')}>
        Server falls silent
      </button>
      <button type="button" onClick={() => setPage(2)}>
        Next page
      </button>
      <button type="button" onClick={() => setSearch('x')}>
        Search
      </button>
      <p>{useHeldWhileDirty(source, '/')}</p>
      <Rows />
    </>
  );
}

function Rows() {
  const rows = useGuardedPart();
  const [isOpen, setIsOpen] = useState(true);
  const [isSaving, setIsSaving] = useState(false);
  useOpenWrite(isSaving ? 'saving' : undefined);
  return (
    <>
      <DirtyFlagContext value={rows.report}>{isOpen && <Row />}</DirtyFlagContext>
      <button type="button" onClick={() => setIsSaving(true)}>
        Save
      </button>
      <button type="button" onClick={() => setIsOpen(true)}>
        Open row
      </button>
      <button type="button" onClick={() => setIsOpen(false)}>
        Put away
      </button>
      <button type="button" onClick={() => rows.askBefore(() => setIsOpen(false))}>
        Close rows
      </button>
      <button type="button" onClick={() => rows.askBefore(() => setTimeout(() => setIsOpen(false), 50))}>
        Load other rows
      </button>
      <button type="button" onClick={() => rows.askBefore(steps)}>
        Next rows
      </button>
    </>
  );
}

function Row() {
  const [text, setText] = useKeptInput('row', () => '', Boolean);
  return <input aria-label="Row" value={text} onChange={({ target }) => setText(target.value)} />;
}

function canLeavePage(): boolean {
  return window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
}
