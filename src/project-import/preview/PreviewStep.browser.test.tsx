import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { PreviewModel } from '../../core/contracts/importPreview.ts';
import type { ImportSession, PopReview } from '../../core/contracts/projectImports.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { testCable, testKvz, testPreview } from '../previewFixtures.ts';
import { testSession } from '../sessionFixture.ts';
import { PreviewStep } from './PreviewStep.tsx';

const press = (name: string) => page.getByRole('button', { name }).click();
const rows = () =>
  [...document.querySelectorAll('.import-rows b')].map(({ textContent }) => textContent.trim());

it('lists one kind of object at a time, and resets the search but not the filter for another kind', async () => {
  const direct = { ...testKvz, key: 'kvz:KVz-2', number: 'KVz 202', isDirectFromPop: true };
  const loop = { ...testCable, key: 'cable:K-6', cableDesignation: 'VK 203', rezizCount: 12 };
  show({ kvzs: [testKvz, direct], cables: [testCable, { ...loop, connectionType: 'KVZ_TO_KVZ' }] });
  await expect.poll(rows).toEqual(['KVz 201', 'KVz 202']);
  await page.getByLabelText('KVz filtern').selectOptions('Direkt vom PoP');
  await expect.poll(rows).toEqual(['KVz 202']);
  await userEvent.type(page.getByRole('searchbox'), 'nowhere');
  await expect.element(page.getByText('Keine Objekte für den aktuellen Filter')).toBeVisible();

  await page.getByRole('tab', { name: 'Kabel' }).click();
  await expect.poll(rows).toEqual(['HK 1', 'VK 203']);
  await userEvent.type(page.getByRole('searchbox'), ' 96');
  await expect.poll(rows).toEqual(['HK 1']);
  await page.getByRole('tab', { name: 'KVz' }).click();
  await expect.poll(rows).toEqual(['KVz 202']);
});

it('shows the colour of a cable before its name, not before its duct', async () => {
  show({ kvzs: [testKvz], cables: [testCable] });
  const named = () =>
    [...document.querySelectorAll('.import-rows .cable-color-dot')].map(
      ({ nextElementSibling }) => nextElementSibling?.textContent,
    );
  await expect.poll(named).toEqual(['VK 201 · 12x7 gelb']);
  await page.getByRole('tab', { name: 'Kabel' }).click();
  await expect.poll(named).toEqual(['HK 1']);
});

it('requires the confirmation of an automatically created POP before that of its cables and EVS', async () => {
  const { sent, showNext } = show({}, { popAutoCreated: true });
  const confirmCable = page.getByRole('button', { name: 'Kabelverbindung bestätigen' });
  await expect.element(page.getByText('PoP-01 · PoP · Automatisch angelegt')).toBeVisible();
  await expect.element(confirmCable).toBeDisabled();

  showNext({ pops: testPreview.pops.map((pop) => ({ ...pop, recognitionStatus: 'ADMIN_CONFIRMED' })) });
  await confirmCable.click();
  await page.getByText('EVS-Zuordnungen prüfen: 1').click();
  await press('EVS bestätigen');
  expect(sent).toEqual([
    { decision: 'CONFIRM_CABLE', nodeId: 'pop:P-1', cableKey: 'cable:K-1' },
    { decision: 'CONFIRM_EVS', nodeId: 'pop:P-1', evsKey: 'evs:E-1' },
  ]);
});

it('lists each POP that is missing in the project once, and links it to an existing POP', async () => {
  const stray = { ...testCable, endA: { kind: 'POP', key: 'pop:P-9' } } as const;
  const { sent } = show({ cables: [testCable, stray, { ...stray, key: 'cable:K-2' }] });
  await page.getByLabelText('Mit Knoten verknüpfen').selectOptions('PoP-01 (PoP)');
  await press('Verknüpfung bestätigen');
  expect(sent).toEqual([{ decision: 'LINK_REFERENCE', nodeId: 'pop:P-1', referenceKey: 'pop:P-9' }]);
});

it('shows what is known about an import without a preview', async () => {
  renderForTest(stepOf({ ...testSession, previewModel: null }));
  await expect.element(page.getByText('Lindenhof · —')).toBeVisible();
});

function show(model: Partial<PreviewModel>, source: Partial<ImportSession['sourceMetadata']> = {}) {
  const sent: PopReview[] = [];
  const sessionOf = (next: Partial<PreviewModel>): ImportSession => ({
    ...testSession,
    previewModel: { ...testPreview, ...next },
    sourceMetadata: { ...testSession.sourceMetadata, ...source },
  });
  const showStep = renderForTest(stepOf(sessionOf(model), sent));
  return { sent, showNext: (next: Partial<PreviewModel>) => showStep(stepOf(sessionOf(next), sent)) };
}

function stepOf(session: ImportSession, sent: PopReview[] = []) {
  return (
    <PreviewStep
      session={session}
      online
      popReviewBusy={false}
      onPopReview={(review) => sent.push(review)}
      onShowInPdf={undefined}
    />
  );
}
