import { useContext, useState } from 'react';
import { createMemoryRouter, Link, Outlet, RouterProvider } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showForTest } from '../core/ui/showForTest.ts';
import { DirtyFlagContext, useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { LeaveGuardContext } from './LeaveGuardContext.ts';
import { UnsavedChangesGuard } from './UnsavedChangesGuard.tsx';
import { useGuardedPart } from './useGuardedPart.ts';
import { useHeldWhileDirty } from './useHeldWhileDirty.ts';

const steps = vi.fn();

test('a form with unsaved input is left only when the user agrees', async () => {
  openForm();
  await userEvent.fill(page.getByLabelText('Name'), 'half');

  await userEvent.click(page.getByText('Elsewhere'));
  await userEvent.click(page.getByRole('button', { name: 'Weiter bearbeiten' }));
  await expect.element(page.getByLabelText('Name')).toHaveValue('half');

  await userEvent.click(page.getByText('Elsewhere'));
  await userEvent.click(page.getByRole('button', { name: 'Änderungen verwerfen' }));
  await expect.element(page.getByText('another screen')).toBeVisible();
});

test('a step on the page asks first and leaves other forms guarded, and leaving the page asks too', async () => {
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

test('the next rows come unasked while only something else on the page is unsaved', async () => {
  openForm();
  await userEvent.fill(page.getByLabelText('Name'), 'half');
  await userEvent.click(page.getByText('Next rows'));
  expect(steps).toHaveBeenCalledOnce();

  await userEvent.fill(page.getByLabelText('Row'), 'half');
  await userEvent.click(page.getByText('Next rows'));
  await userEvent.click(page.getByRole('button', { name: 'Weiter bearbeiten' }));
  expect(steps).toHaveBeenCalledOnce();
});

test('a screen is not swapped under the hands of somebody who types', async () => {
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
          <Outlet />
        </UnsavedChangesGuard>
      ),
      children: [
        { path: '/', element: <Form /> },
        { path: '/elsewhere', element: <p>another screen</p> },
      ],
    },
  ]);
  showForTest(<RouterProvider router={router} />);
}

function Form() {
  const [name, setName] = useState('');
  const [source, setSource] = useState('from the server');
  const { askBefore } = useContext(LeaveGuardContext);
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
      <p>{useHeldWhileDirty(source, '/')}</p>
      <Rows />
    </>
  );
}

function Rows() {
  const rows = useGuardedPart();
  return (
    <>
      <DirtyFlagContext value={rows.report}>
        <Row />
      </DirtyFlagContext>
      <button type="button" onClick={() => rows.askBefore(steps)}>
        Next rows
      </button>
    </>
  );
}

function Row() {
  const [text, setText] = useState('');
  useDirtyFlag('row', text !== '');
  return <input aria-label="Row" value={text} onChange={({ target }) => setText(target.value)} />;
}

function canLeavePage(): boolean {
  return window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
}
