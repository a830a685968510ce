import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { PopForm } from './PopForm.tsx';

const node = { id: 'pop:P-1', designation: 'PoP-01', physicalType: 'POP' } as const;

it('keeps the input until it has been saved, then follows the record', async () => {
  const dirty: boolean[] = [];
  window.addEventListener('nrv:dirty', ({ detail }) => dirty.push(detail.dirty));
  const answers = [false, true];
  const sent: unknown[] = [];
  const formOf = (stored: string) => (
    <PopForm
      isNext
      node={{ ...node, address: stored }}
      isDisabled={false}
      onReview={(review, onDone) => {
        sent.push(review);
        if (answers.shift()) onDone?.();
      }}
    />
  );
  const show = renderForTest(formOf(''));
  const address = page.getByLabelText('Adresse');
  const confirm = page.getByRole('button', { name: 'Bestätigen' });

  await address.fill('Ahornweg 1');
  await confirm.click();
  expect(dirty.at(-1)).toBe(true);
  show(formOf('Ahornweg 7'));
  await expect.element(address).toHaveValue('Ahornweg 1');

  await confirm.click();
  const { id: nodeId, ...fields } = node;
  const review = { decision: 'CONFIRM', nodeId, ...fields, address: 'Ahornweg 1' };
  expect(sent).toEqual([review, review]);
  show(formOf('Ahornweg 1'));
  await expect.poll(() => dirty.at(-1)).toBe(false);
  show(formOf('Ahornweg 9'));
  await expect.element(address).toHaveValue('Ahornweg 9');
});

it('leaves an unknown address out of the decision', async () => {
  const sent: unknown[] = [];
  renderForTest(<PopForm isNext node={node} isDisabled={false} onReview={(review) => sent.push(review)} />);
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  const { id: nodeId, ...fields } = node;
  expect(sent).toEqual([{ decision: 'CONFIRM', nodeId, ...fields }]);
});
