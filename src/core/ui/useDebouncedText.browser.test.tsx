import { useState } from 'react';
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from './renderForTest.ts';
import { useDebouncedText } from './useDebouncedText.ts';

it('leaves the text in the field as typed, with its selection, until it is changed from outside', async () => {
  renderForTest(<Search />);
  const field = page.getByRole('searchbox');
  const sought = page.getByRole('status');
  // As pasted from another program, with a separate accent.
  await field.fill('Gru\u0308ner ');
  await expect.element(sought).toHaveTextContent('Sought: Grüner.');
  await userEvent.keyboard('Weg');
  await expect.element(sought).toHaveTextContent('Sought: Grüner Weg.');

  await field.fill('Mu\u0308hle\u00a07');
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}');
  await expect.element(sought).toHaveTextContent('Sought: Mühle 7.');
  await userEvent.keyboard('KVz');
  await expect.element(sought).toHaveTextContent('Sought: KVz.');

  await page.getByRole('button').click();
  await expect.element(field).toHaveValue('');
});

function Search() {
  const [sought, setSought] = useState('');
  const [text, setText] = useDebouncedText(sought, (typed) => setSought(typed.trim()));
  return (
    <>
      <input type="search" value={text} onChange={({ target }) => setText(target.value)} />
      <p role="status">Sought: {sought}.</p>
      <button type="button" onClick={() => setSought('')}>
        Clear
      </button>
    </>
  );
}
