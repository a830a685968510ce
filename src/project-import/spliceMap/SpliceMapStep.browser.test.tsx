import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { PreviewModel } from '../../core/contracts/importPreview.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import {
  testCable,
  testKvz,
  testMuffePlan,
  testPopSplice,
  testPreview,
  testReserve,
  testSplice,
} from '../previewFixtures.ts';
import { SpliceMapStep } from './SpliceMapStep.tsx';

const rows = () =>
  [...document.querySelectorAll('.import-splices li')].map(({ textContent }) =>
    textContent.replaceAll(/\s+/g, ' ').trim(),
  );

it('orders the splices of a closure by cable and tube', async () => {
  const splice = (key: string, cable: string, sourceTube: number, targetTube: number | null) => ({
    ...testSplice,
    ...{ key, sourceTube, targetTube, isTransit: true },
    sourceCableDesignation: cable,
  });
  const assignments = [
    splice('a', 'HK 10', 1, 1),
    splice('b', 'HK 2', 2, null),
    splice('c', 'HK 2', 2, 10),
    splice('d', 'HK 2', 2, 9),
    {
      ...splice('e', 'HK 2', 1, null),
      targetKind: 'HOUSE_DROP',
      houseDropDescription: 'Ahornweg 3',
    } as const,
  ];
  show({ muffePlans: [{ ...testMuffePlan, role: 'TRANSIT_1_TO_1', assignments, reserves: [testReserve] }] });
  await expect.element(page.getByText('Transitverbindungen 1:1 (4)')).toBeVisible();
  expect(rows()).toEqual([
    'HK 2 · HK-Bd 1→HOUSE_DROP Ahornweg 3',
    'HK 2 · HK-Bd 2→ VK 201 · HK-Bd 9',
    'HK 2 · HK-Bd 2→ VK 201 · HK-Bd 10',
    'HK 2 · HK-Bd 2→ VK 201 · HK-Bd —',
    'HK 10 · HK-Bd 1→ VK 201 · HK-Bd 1',
    'HK 1 · HK-Bd 7 — RESERVESpleißung erforderlich: NEIN',
  ]);
});

it('shows a long plan in steps, and starts again when another cable is selected', async () => {
  const assignments = Array.from({ length: 60 }, (_, at) => ({
    ...testPopSplice,
    ...{ key: `${at}`, sourceTube: at + 1, sourceCableDesignation: at < 55 ? 'HK 1' : 'HK 2' },
  }));
  const place = { popKey: 'pop:P-1', popDesignation: 'PoP-01', popAddress: 'Bahnhofstraße 1' };
  show({ popPlans: [{ ...place, assignments, reserves: [] }] });
  await page.getByRole('tab', { name: 'PoP' }).click();
  expect(rows()).toHaveLength(50);
  await page.getByRole('button', { name: '+10 weitere anzeigen' }).click();
  await expect.poll(rows).toHaveLength(60);
  await page.getByLabelText('Nach Kabel filtern').selectOptions('HK 1');
  await expect.element(page.getByText('Angezeigt: 50 von 55')).toBeVisible();
});

it('shows the splices that feed a cabinet, whichever closure they are in', async () => {
  const feeding = { ...testMuffePlan, assignments: [testSplice] };
  const houseDrop = { ...testSplice, key: 'drop', targetCableKey: null, targetKind: 'HOUSE_DROP' } as const;
  show({
    cables: [testCable, { ...testCable, key: 'cable:K-4', cableDesignation: 'VK 201' }],
    kvzs: [testKvz, { ...testKvz, key: 'unfed', number: 'KVz 209', incomingCableKey: 'cable:K-9' }],
    muffePlans: [
      feeding,
      { ...feeding, muffeKey: 'muffe:M-2', muffeDesignation: 'M2', assignments: [testSplice, houseDrop] },
    ],
  });
  await page.getByRole('tab', { name: 'KVz' }).click();
  expect(rows()).toEqual(
    ['M1', 'M2'].map((muffe) => `S-101 · ${muffe} · HK 1 · HK-Bd 1→ VK 201 · Bd 1 → KVz 201`),
  );
  await page.getByRole('combobox').selectOptions('unfed');
  await expect.poll(rows).toEqual([]);
});

function show(model: Partial<PreviewModel>) {
  renderForTest(<SpliceMapStep model={{ ...testPreview, ...model }} onShowInPdf={undefined} />);
}
