/*
 * Checks how the sheet PoP is read, by replacing it in the sound concept and building the model.
 * Only issues that block the import are compared.
 */
import { expect, it } from 'vitest';
import type { ImportChange } from '../records/projectImports.ts';
import { buildModel } from './buildModel.ts';
import { type Concept, toWorkbook } from './samples/Concept.ts';
import { soundConcept } from './samples/soundConcept.ts';

/**
 * Replaces whole sheets, not single rows. Issues that needn't be resolved are dropped, so the
 * warnings of the sound concept don't disturb the comparison.
 */
function read(changed: Partial<Concept>, changes: readonly ImportChange[] = []) {
  const { issues, cables } = buildModel(toWorkbook({ ...soundConcept, ...changed }), changes, 'de');
  return { cables, blocking: issues.filter((issue) => issue.requiresResolutionBeforeApply) };
}

const [pop = []] = soundConcept.PoP;

// Rows count from 2, below the headings. The second POP is therefore reported in row 3.
it.each<[code: string, rows: Concept['PoP'], place: object]>([
  ['MULTIPLE_POP_NOT_SUPPORTED', [pop, ['P-2', 'PoP-02', 'POP', 'Südring 40']], { row: 3 }],
  [
    'SOURCE_POP_REVIEW_REQUIRED',
    [[...pop.slice(0, 6), 'REVIEW_REQUIRED']],
    { row: 2, column: 'ReviewStatus' },
  ],
  ['VALUE_MISSING', [['P-1', '', 'POP', 'Südring 40']], { row: 2, column: 'PopNumber' }],
  ['VALUE_UNKNOWN', [['P-1', 'PoP-01', 'Kiosk', 'Südring 40']], { row: 2, column: 'PhysicalType' }],
])('reports %s with its place in the sheet', (code, rows, place) => {
  expect(read({ PoP: rows }).blocking).toMatchObject([{ code, details: { sheet: 'PoP', ...place } }]);
});

it('accepts an id that the sheet lacks once it is linked to the POP', () => {
  const renamed = { PoP: [['P-7', ...pop.slice(1)]] };
  const unlinked = read(renamed).blocking;
  // Both cables that start at the POP lose it, yet one issue covers them: K-1 as its object and
  // K-5 as affected.
  expect(unlinked).toMatchObject([
    { code: 'POP_REFERENCE_NOT_FOUND', objectKey: 'cable:K-1', affectedObjects: ['cable:K-5'] },
  ]);

  // The nodeId is the id that the cables use, and the referenceKey is the POP in the sheet.
  const review = { decision: 'LINK_REFERENCE', nodeId: 'pop:P-7', referenceKey: 'pop:P-1' } as const;
  const linked = read(renamed, [{ userId: '', at: '', kind: 'POP', review }]);
  expect(linked.blocking).toEqual([]);
  expect(linked.cables[0]?.endA).toEqual({ kind: 'POP', key: 'pop:P-7' });
});
