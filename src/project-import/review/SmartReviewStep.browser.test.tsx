import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { ImportSession, ReviewAction, ReviewItem } from '../../core/contracts/projectImports.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { testSession } from '../sessionFixture.ts';
import { SmartReviewStep } from './SmartReviewStep.tsx';

const address: ReviewItem = {
  id: 'address',
  level: 'YELLOW',
  status: 'OPEN',
  category: 'Adressen',
  code: 'PDF_ADDRESS_SPELLING_ANOMALY',
  objectLabel: 'S-702',
  originalValue: 'Erlenwge 21',
  proposedValue: 'Erlenweg 21',
  reason: 'Zwei Buchstaben sind vertauscht.',
  canAcceptWarning: true,
};
const bundles: ReviewItem = {
  ...address,
  id: 'bundles',
  category: 'KVz',
  code: 'PDF_KVZ_HEADER_BUNDLE_COUNT_MISMATCH',
  objectLabel: 'KVz 711',
  details: { actualActiveBundles: 2 },
};
const resolved: ReviewItem = {
  ...address,
  id: 'resolved',
  level: 'RED',
  status: 'RESOLVED',
  objectLabel: 'M3',
};

function sessionWith(...items: readonly ReviewItem[]): ImportSession {
  return {
    ...testSession,
    sourceType: 'PDF_RECOGNITION',
    reviewSummary: {
      reviewRevision: 0,
      canAcceptResult: false,
      canAcceptAllDerived: false,
      hasSourcePdf: false,
      counts: { redOpen: 0, yellowOpen: 2, yellowAccepted: 0, resolvedCount: 1, derivedGroupsPending: 3 },
      checks: { structureRecognized: true, cablesVerified: true, topologyReconstructed: true },
      derivedGroups: [],
      items: [...items],
    },
  };
}

/** Sets `mutating` while an action is in flight, as the wizard does. */
function Review({ session, send }: { session: ImportSession; send: (action: ReviewAction) => boolean }) {
  const [isSending, setIsSending] = useState(false);
  return (
    <SmartReviewStep
      session={session}
      online
      mutating={isSending}
      errorMessage={undefined}
      onReviewAction={async (action, onDone) => {
        setIsSending(true);
        await new Promise((resolve) => setTimeout(resolve, 20));
        setIsSending(false);
        if (send(action)) onDone?.();
      }}
      onOpenFullProject={() => undefined}
      onAcceptResult={() => undefined}
    />
  );
}

const card = (label: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name: label }) });
const correct = (label: string) =>
  userEvent.click(card(label).getByRole('button', { name: 'Manuell korrigieren' }));
const field = () => page.getByLabelText('Korrigierte Adresse');
const save = () => page.getByRole('button', { name: 'Korrektur speichern' });

test('keeps the input after a refusal, and follows the record once it has been saved', async () => {
  const dirty = new Map<string, boolean>();
  const listen = ({ detail }: WindowEventMap['nrv:dirty']) => dirty.set(detail.key, detail.dirty);
  window.addEventListener('nrv:dirty', listen);
  const isDirty = () => [...dirty.values()].includes(true);
  const send = vi.fn<(action: ReviewAction) => boolean>().mockReturnValueOnce(false).mockReturnValue(true);
  const show = renderForTest(<Review session={sessionWith(address)} send={send} />);

  await correct('S-702');
  await expect.element(field()).toHaveValue('Erlenweg 21');
  expect(isDirty()).toBe(false);
  await userEvent.fill(field(), 'Erlenweg 21a');
  await userEvent.click(save());
  await expect.poll(() => send).toHaveBeenCalledOnce();
  await expect.element(field()).toHaveValue('Erlenweg 21a');
  await expect.poll(isDirty).toBe(true);

  await userEvent.click(save());
  await expect.element(field()).not.toBeInTheDocument();
  expect(send).toHaveBeenLastCalledWith({
    type: 'UPDATE_SCHACHT_ADDRESS',
    schachtNumber: 'S-702',
    address: 'Erlenweg 21a',
  });
  await expect.poll(isDirty).toBe(false);
  show(<Review session={sessionWith({ ...address, proposedValue: 'Erlenweg 3' })} send={send} />);
  await correct('S-702');
  await expect.element(field()).toHaveValue('Erlenweg 3');
  window.removeEventListener('nrv:dirty', listen);
});

test('saves a number of tubes only if it is a whole number', async () => {
  renderForTest(<Review session={sessionWith(address, bundles)} send={() => true} />);
  await correct('S-702');
  await correct('KVz 711');
  await expect.element(field()).not.toBeInTheDocument();
  const count = page.getByLabelText('Anzahl aktiver Module (Bd)');
  await expect.element(count).toHaveValue('2');
  await userEvent.clear(count);
  await expect.element(save()).toBeDisabled();
  await userEvent.fill(count, '48');
  await expect.element(save()).toBeEnabled();
});

test('leaves out the reserve of a cabinet that uses all tubes of its cable', async () => {
  const { reviewSummary, ...session } = sessionWith();
  if (!reviewSummary) throw new Error('The session has no review');
  const cabinet = { kvzNumber: 'KVz 711', cableCapacityTubes: 8, activeTubes: 8, proposedReserveTubes: [] };
  const group = { group: 'DERIVED_BALANCE', titleKey: '', accepted: false, canGroupAccept: true };
  const derivedGroups = [{ ...group, itemCount: 1, conflictCount: 0, details: { entries: [cabinet] } }];
  const reviewed = { ...session, reviewSummary: { ...reviewSummary, derivedGroups } };
  renderForTest(<Review session={reviewed} send={() => true} />);
  await expect.element(page.getByText(/^KVz 711: .* · Aktiv 8$/)).toBeVisible();
});

test('filters the findings by state and category', async () => {
  renderForTest(<Review session={sessionWith(address, bundles, resolved)} send={() => true} />);
  const shown = () => [...document.querySelectorAll('article h3')].map(({ textContent }) => textContent);
  await expect.poll(shown).toEqual(['S-702', 'KVz 711', 'M3']);
  await userEvent.click(page.getByRole('tab', { name: 'Konflikte (0)' }));
  await expect.element(page.getByText('Keine Abweichungen im gewählten Filter.')).toBeVisible();
  await userEvent.click(page.getByRole('tab', { name: 'Hinweise (2)' }));
  await userEvent.selectOptions(page.getByLabelText('Nach Kategorie filtern'), 'KVz');
  await expect.poll(shown).toEqual(['KVz 711']);
});
