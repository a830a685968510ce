/*
 * Tests how long a typed reason lives, with a small page that stands for a real one. The "turn"
 * button unmounts and remounts the field, like leaving and returning. "decide" and "answer" split
 * a decision in two, so that the test can type in between.
 */
import { useRef, useState } from 'react';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { DraftStoreProvider } from '../forms/DraftStoreProvider.tsx';
import { useReason } from './useReason.ts';

const field = page.getByLabelText('Reason');
const press = (name: string) => page.getByRole('button', { name }).click();

it('restores the reason until a decision has used it, and keeps what is typed while a decision is in flight', async () => {
  renderForTest(
    <DraftStoreProvider>
      <Page />
    </DraftStoreProvider>,
  );
  await field.fill('seen');
  await press('turn');
  await press('turn');
  await expect.element(field).toHaveValue('seen');

  await press('decide');
  // The pending decision holds the markUsed from the render with 'seen', so its answer must not
  // discard this longer text.
  await field.fill('seen on site');
  await press('answer');
  await expect.element(field).toHaveValue('seen on site');

  // This time nothing is typed before the answer, so the whole text is used: it stays in the field
  // but is gone after a return.
  await press('decide');
  await press('answer');
  await expect.element(field).toHaveValue('seen on site');
  await press('turn');
  await press('turn');
  await expect.element(field).toHaveValue('');
});

function Page() {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      <button type="button" onClick={() => setIsOpen(!isOpen)}>
        turn
      </button>
      {isOpen && <Decision />}
    </>
  );
}

function Decision() {
  const reason = useReason('plan');
  // Holds the callback between the two clicks; a ref, because storing it needs no new render.
  const arrive = useRef(() => {});
  return (
    <>
      <input aria-label="Reason" value={reason.text} onChange={({ target }) => reason.type(target.value)} />
      <button
        type="button"
        onClick={() => {
          arrive.current = reason.markUsed;
        }}
      >
        decide
      </button>
      <button type="button" onClick={() => arrive.current()}>
        answer
      </button>
    </>
  );
}
