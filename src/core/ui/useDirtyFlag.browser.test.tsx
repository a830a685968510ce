import { useEffect, useState } from 'react';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from './renderForTest.ts';
import { useDirtyFlag } from './useDirtyFlag.ts';

it('clears the flag of a form before it sets the next one, and when the form is removed', async () => {
  const heard: string[] = [];
  const listener = ({ detail }: WindowEventMap['nrv:dirty']) => heard.push(`${detail.key} ${detail.dirty}`);
  window.addEventListener('nrv:dirty', listener);
  onTestFinished(() => window.removeEventListener('nrv:dirty', listener));

  renderForTest(<Screen />);
  await page.getByText('edit').click();
  await page.getByText('rename').click();
  await page.getByText('leave').click();
  await expect.poll(() => heard).toEqual(['a false', 'a false', 'a true', 'a false', 'b true', 'b false']);
});

it('clears the flag synchronously after a save', async () => {
  renderForTest(<Screen />);
  await page.getByText('edit').click();
  await expect.element(page.getByRole('status')).toHaveTextContent('unsaved');
  await page.getByRole('button', { name: 'save' }).click();
  await expect.element(page.getByRole('note')).toHaveTextContent('saw all saved');
});

function Screen() {
  const [key, setKey] = useState<string | undefined>('a');
  return (
    <>
      <Guard />
      {key && <Form name={key} />}
      <button type="button" onClick={() => setKey('b')}>
        rename
      </button>
      <button type="button" onClick={() => setKey(undefined)}>
        leave
      </button>
    </>
  );
}

function Form({ name }: { readonly name: string }) {
  const [isDirty, setIsDirty] = useState(false);
  const [seen, setSeen] = useState('');
  const clear = useDirtyFlag(name, isDirty);
  return (
    <>
      <button type="button" onClick={() => setIsDirty(true)}>
        edit
      </button>
      <button
        type="button"
        onClick={() => {
          clear();
          setSeen(`saw ${document.querySelector('output')?.textContent}`);
        }}
      >
        save
      </button>
      <p role="note">{seen}</p>
    </>
  );
}

function Guard() {
  const [isDirty, setIsDirty] = useState(false);
  useEffect(() => {
    const listener = ({ detail }: WindowEventMap['nrv:dirty']) => setIsDirty(detail.dirty);
    window.addEventListener('nrv:dirty', listener);
    return () => window.removeEventListener('nrv:dirty', listener);
  }, []);
  return <output>{isDirty ? 'unsaved' : 'all saved'}</output>;
}
