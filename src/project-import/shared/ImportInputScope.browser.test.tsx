import { flushSync } from 'react-dom';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { ImportInputScope } from './ImportInputScope.tsx';
import { PopForm } from './PopForm.tsx';

interface Place {
  /** Undefined while the sign-in form is shown. */
  readonly user?: string | undefined;
  readonly sessionId?: string;
  readonly nodeId?: string;
  readonly opening?: number;
  readonly isOpen?: boolean;
  readonly isSaved?: boolean;
}

function surround({ isOpen = true, isSaved = false, ...place }: Place) {
  const { user, sessionId = 'import-1', nodeId = 'pop-1', opening = 1 } = place;
  return (
    <DraftStoreProvider owner={user}>
      {user && (
        <ImportInputScope key={user} sessionId={sessionId}>
          {isOpen && (
            <PopForm
              isNext
              key={`${nodeId} ${opening}`}
              node={{ id: nodeId, designation: 'PoP-01', physicalType: 'POP' }}
              isDisabled={false}
              onReview={(_, onDone) => isSaved && onDone?.()}
            />
          )}
        </ImportInputScope>
      )}
    </DraftStoreProvider>
  );
}

const address = page.getByLabelText('Adresse');
const signedOut: Place = { user: undefined };
const back: Place = { user: 'office' };

it.each<[string, string, readonly Place[], boolean?]>([
  ['is restored after a new sign-in', 'Ahornweg 1', [signedOut, back], true],
  ['is not shown to another user', '', [signedOut, { user: 'other' }]],
  ['is not shown in another import', '', [signedOut, { ...back, sessionId: 'import-2' }], true],
  ['is not shown for another record', '', [signedOut, { ...back, nodeId: 'pop-2' }], true],
  ['is discarded when its form closes', '', [{ ...back, isOpen: false }, back]],
  ['is discarded when its form is opened again', '', [{ ...back, opening: 2 }]],
  ['stays discarded after a new sign-in', '', [{ ...back, isOpen: false }, signedOut, back]],
])('unsaved input %s', async (_, expected, places, isWaiting = false) => {
  const show = renderForTest(surround(back));
  await address.fill('Ahornweg 1');
  for (const place of places) flushSync(() => show(surround(place)));
  await expect.element(address).toHaveValue(expected);
  expect(asksBeforeLeaving()).toBe(isWaiting);
});

it('does not restore input that was saved, even if the record still differs from it', async () => {
  const show = renderForTest(surround({ ...back, isSaved: true }));
  await address.fill('Ahornweg 1');
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.element(address).toHaveValue('');
  for (const place of [signedOut, back]) flushSync(() => show(surround(place)));
  await expect.element(address).toHaveValue('');
});

/** Whether the browser would ask before leaving the page. */
function asksBeforeLeaving(): boolean {
  return !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
}
