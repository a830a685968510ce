import { placesOf } from '../findings.ts';
import { modelOf } from '../modelOf.ts';
import { isSplicePlace } from '../Tube.ts';
import { idOfRow } from '../workbook/recordIds.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { explainObstacles } from './explainIssues.ts';
import { findMistakes } from './findMistakes.ts';

/** Sheets with a review status, so that their rows can be confirmed. */
const reviewedSheets = ['PoP', 'Connections', 'SpliceMap', 'EVSSpliceMap'] as const;

interface ReviewedPlace {
  readonly sheet: (typeof reviewedSheets)[number];
  readonly row: number;
}

export function isReviewed(place: { readonly sheet: string; readonly row: number }): place is ReviewedPlace {
  return reviewedSheets.some((sheet) => sheet === place.sheet);
}

/** Confirms the rows without mistakes, and returns them. */
export function confirmSound<Place extends ReviewedPlace>(bench: Workbench, rows: readonly Place[]): Place[] {
  const sound = chooseSound(bench, rows);
  for (const { sheet, row } of sound) bench.set(bench.row(sheet, row), { ReviewStatus: 'CONFIRMED' });
  return sound;
}

/**
 * Selects from the rows to be confirmed those whose splices are right after the edits so far. Throws the reasons if
 * nothing is left to confirm. Mistakes of a POP or a connection don't matter here.
 */
export function chooseSound<Place extends ReviewedPlace>(bench: Workbench, rows: readonly Place[]): Place[] {
  const preview = bench.preview();
  const mistakes = findMistakes(modelOf(preview, bench.language), rows.filter(isSplicePlace));
  const wrong = new Set(mistakes.flatMap(placesOf).map(idOfRow));
  const sound = rows.filter((row) => !wrong.has(idOfRow(row)));
  const isOpen = ({ sheet, row }: Place) =>
    bench.row(sheet, row).text('ReviewStatus').toUpperCase() !== 'CONFIRMED';
  if (!bench.isUntouched || mistakes.length === 0 || sound.some(isOpen)) return sound;
  const issues = explainObstacles(preview, mistakes, bench.language).join(' · ');
  throw new Impossible({ code: 'STILL_WRONG', values: { issues } });
}
