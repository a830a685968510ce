import { expect, test } from 'vitest';
import type { SheetRow } from '../../records/sheets.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { correctImport } from './correctImport.ts';
import { editCells } from './correctRows.ts';

const change = { userId: 'user-1', at: '2026-05-04T09:00:00.000Z', newId: () => 'id' };
const correction = { panel: 'ROWS', action: '', objectLabel: null, reason: null, deferred: [] } as const;

/** With one more row below the cables. Texts that are empty stand for formulas without a stored result. */
function withCable(cells: SheetRow['cells']): FullImport {
  const draft = toImport(soundConcept);
  const Cables = [...draft.source.sheets.Cables, { row: 9, cells }];
  return { ...draft, source: { ...draft.source, sheets: { ...draft.source.sheets, Cables } } };
}

function write(draft: FullImport, cells: SheetRow['cells']): void {
  const typed = Object.entries(cells).map(([column, value]) => ({ sheet: 'Cables', row: 9, column, value }));
  correctImport(draft, change, 'de', { ...correction, ...editCells(draft, typed) });
}

const codesOf = (draft: FullImport) => modelOf(draft, 'de').issues.map(({ code }) => code);
const usual = codesOf(toImport(soundConcept));

test.each<[string, SheetRow['cells'], readonly SheetRow['cells'][]]>([
  ['with a word', { A: 'Summe', C: '', J: '' }, [{ A: '', C: '', J: '' }]],
  ['of formulas alone', { A: '', C: '' }, [{ A: '', C: '' }]],
  ['cell by cell', { A: 'Summe', B: 'km', C: '', J: '' }, [{ B: '' }, { A: '' }]],
  [
    'twice',
    { A: 'Summe', J: '' },
    [
      { A: '', J: '' },
      { A: '', J: '' },
    ],
  ],
  ['that got a dash', { A: 'Summe', J: '' }, [{ A: '–' }]],
  ['that was brought back', { A: 'Summe', J: '' }, [{ A: '', J: '' }, { A: 'Summe' }, { A: '' }]],
])('a totals row %s is gone once it is emptied', (_case, cells, steps) => {
  const draft = withCable(cells);
  expect(codesOf(draft)).not.toEqual(usual);
  for (const step of steps) write(draft, step);
  expect(codesOf(draft)).toEqual(usual);
});
