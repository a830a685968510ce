import { expect, it } from 'vitest';
import type { ReviewItem } from '../../core/contracts/projectImports.ts';
import { correctionOf } from './corrections.ts';

const item: ReviewItem = {
  id: 'I',
  level: 'RED',
  status: 'OPEN',
  category: 'EVS',
  code: '',
  objectLabel: 'S-1',
  reason: '',
  canAcceptWarning: false,
};
const evs = 'PDF_EVS_REFERENCE_CONFLICT';
const address = 'PDF_ADDRESS_SPELLING_ANOMALY';
const color = 'PDF_CABLE_COLOR_MISMATCH';
const bundles = 'PDF_KVZ_HEADER_BUNDLE_COUNT_MISMATCH';

it.each<[code: string, typed: string, sent: object | undefined]>([
  [evs, '7', { referenceEvsNumber: 7, cableDesignation: '', tubeNumber: 0 }],
  [evs, ' ', { referenceEvsNumber: null }],
  [evs, '0', { referenceEvsNumber: null }],
  [evs, 'keine', { referenceEvsNumber: null }],
  [evs, '201', undefined],
  [evs, '1.5', undefined],
  [evs, '12a', undefined],
  [evs, 'EVS 7', undefined],
  [evs, '²', undefined],
  [address, ' Erlenweg 2 ', { schachtNumber: 'S-1', address: 'Erlenweg 2' }],
  [address, '  ', undefined],
  [color, 'GREEN', { cableDesignation: 'S-1', color: 'GREEN' }],
  [color, '', { color: null }],
  [bundles, '48', { kvzNumber: 'S-1', activeBundlesCount: 48 }],
  [bundles, '', undefined],
  [bundles, '0', undefined],
  [bundles, '2.5', undefined],
  [bundles, '49', undefined],
])('checks the input for %s: "%s"', (code, typed, sent) => {
  const finding = { ...item, code };
  const action = correctionOf(finding)?.describe(finding, typed);
  if (sent) expect(action).toMatchObject(sent);
  else expect(action).toBeUndefined();
});

it.each<[code: string, known: Partial<ReviewItem>, begun: string]>([
  [evs, { details: { suggestedResolution: { referenceEvsNumber: 3 } } }, '3'],
  [evs, {}, '15'],
  [address, { originalValue: 'alt', proposedValue: 'neu' }, 'neu'],
  [address, { originalValue: 'alt' }, 'alt'],
  [color, { details: { textColor: 'BLUE' } }, 'BLUE'],
  [color, {}, 'RED'],
  [bundles, { details: { actualActiveBundles: 2 } }, '2'],
  [bundles, {}, '8'],
])('fills the field for %s with the known value', (code, known, begun) => {
  const finding = { ...item, ...known, code };
  expect(correctionOf(finding)?.begin(finding)).toBe(begun);
});
