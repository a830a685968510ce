import { useState } from 'react';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { ConfirmDialog } from './ConfirmDialog.tsx';
import { RunButton } from './RunButton.tsx';
import { renderForTest } from './renderForTest.ts';

it('a button keeps the focus that a dialog returns, even if the confirmed action disables it', async () => {
  renderForTest(<Deletion />);
  const remove = page.getByRole('button', { name: 'Aufräumen' });
  await remove.click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await new Promise(requestAnimationFrame);
  await expect.element(remove).toHaveFocus();
  await expect.element(remove).toHaveAttribute('aria-disabled', 'true');
});

function Deletion() {
  const [step, setStep] = useState<'idle' | 'asking' | 'running'>('idle');
  return (
    <>
      <RunButton disabled={step === 'running'} onClick={() => setStep('asking')}>
        Aufräumen
      </RunButton>
      {step === 'asking' && (
        <ConfirmDialog title="?" onCancel={() => setStep('idle')} onConfirm={() => setStep('running')} />
      )}
    </>
  );
}
