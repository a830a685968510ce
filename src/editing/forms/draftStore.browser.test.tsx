import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { createUnsavedChanges } from './createUnsavedChanges.ts';
import { DraftStoreProvider } from './DraftStoreProvider.tsx';
import { LeaveGuardContext } from './LeaveGuardContext.ts';
import { useDraftState } from './useDraftState.ts';
import { useKeptInput } from './useKeptInput.ts';
import { useMarkDraftDirty } from './useMarkDraftDirty.ts';

function Form({ draftKey, initial }: { readonly draftKey: string; readonly initial: string }) {
  const [value, setValue, reset] = useDraftState(draftKey, () => initial);
  const release = useMarkDraftDirty(draftKey, value !== initial);
  return (
    <>
      <input aria-label="value" value={value} onChange={({ target }) => setValue(target.value)} />
      <button type="button" onClick={() => ['!', '?'].map((end) => setValue((current) => current + end))}>
        append
      </button>
      <button type="button" onClick={reset}>
        reset
      </button>
      <button type="button" onClick={release}>
        release
      </button>
    </>
  );
}

function Screens() {
  const [draftKey, setDraftKey] = useState('a');
  const [initial, setInitial] = useState('first');
  return (
    <>
      {['a', 'b', ''].map((key) => (
        <button type="button" key={key} onClick={() => setDraftKey(key)}>
          open {key || 'nothing'}
        </button>
      ))}
      <button type="button" onClick={() => setInitial('second')}>
        refetch
      </button>
      {draftKey && <Form draftKey={draftKey} initial={initial} />}
    </>
  );
}

const press = (name: string) => userEvent.click(page.getByRole('button', { name }));
const value = page.getByLabelText('value');

function show(hasStore: boolean) {
  const screens = <Screens />;
  renderForTest(hasStore ? <DraftStoreProvider>{screens}</DraftStoreProvider> : screens);
}

/** Whether the browser would ask before the page is closed. */
function asksBeforeLeaving(): boolean {
  return !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
}

test('a draft is restored under its own key when its screen is opened again, until it is reset', async () => {
  show(true);
  await userEvent.fill(value, 'typed');
  await press('append');
  await expect.element(value).toHaveValue('typed!?');
  await press('open b');
  await expect.element(value).toHaveValue('first');
  await press('open nothing');
  await press('refetch');
  await press('open a');
  await expect.element(value).toHaveValue('typed!?');
  await press('reset');
  await expect.element(value).toHaveValue('second');
});

test('without a store, a draft is lost when its screen is closed', async () => {
  show(false);
  await userEvent.fill(value, 'typed');
  await press('open nothing');
  await press('open a');
  await expect.element(value).toHaveValue('first');
});

test('the browser asks before the page is closed while any draft has unsaved input, even on a closed screen', async () => {
  show(true);
  await expect.element(value).toBeVisible();
  expect(asksBeforeLeaving()).toBe(false);
  await userEvent.fill(value, 'typed');
  await press('open b');
  expect(asksBeforeLeaving()).toBe(true);
  await press('open a');
  await press('release');
  expect(asksBeforeLeaving()).toBe(false);
});

function Comment({ about }: { readonly about: string }) {
  const [text, setText, forgetSent] = useKeptInput(`comment:${about}`, () => '', Boolean);
  return (
    <>
      <input aria-label="value" value={text} onChange={({ target }) => setText(target.value)} />
      <button type="button" onClick={forgetSent}>
        stored
      </button>
    </>
  );
}

test('input is kept when the session ends, and only restored for the same user', async () => {
  const unsavedChanges = createUnsavedChanges();
  const surround = (owner: string | undefined, about = 'cabinet') => (
    <LeaveGuardContext value={{ unsavedChanges, askBefore: (step) => step() }}>
      <DraftStoreProvider owner={owner}>
        {owner ? <Comment key={owner + about} about={about} /> : <p>sign-in</p>}
      </DraftStoreProvider>
    </LeaveGuardContext>
  );
  const show = renderForTest(surround('crew'));
  await userEvent.fill(value, 'half a sen');
  show(surround(undefined));
  await expect.element(page.getByText('sign-in')).toBeVisible();
  expect(asksBeforeLeaving()).toBe(true);
  show(surround('crew'));
  await expect.element(value).toHaveValue('half a sen');
  show(surround('crew', 'closure'));
  await expect.element(value).toHaveValue('');
  show(surround('crew'));
  await press('stored');
  await expect.element(value).toHaveValue('');
  expect(asksBeforeLeaving()).toBe(false);

  await userEvent.fill(value, 'to be discarded');
  unsavedChanges.report('comment:cabinet', true);
  unsavedChanges.forget();
  show(surround(undefined));
  await expect.element(page.getByText('sign-in')).toBeVisible();
  show(surround('crew'));
  await expect.element(value).toHaveValue('');

  await userEvent.fill(value, 'of the crew');
  show(surround('office'));
  await expect.element(value).toHaveValue('');
  expect(asksBeforeLeaving()).toBe(false);
});
