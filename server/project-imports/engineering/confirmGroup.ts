import type { Sentence } from '../../records/writeSentence.ts';
import { headerMismatchOf, needsConfirmation, placesOf } from '../findings.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { chooseSound } from './chooseSound.ts';
import type { TaskGroup } from './findGroups.ts';

const reviewedSheets = ['PoP', 'Connections', 'SpliceMap', 'EVSSpliceMap'] as const;

/** Says of everything in a task that it's right, as far as it is; of a cabinet's own counts, that its splices are. */
export function confirmGroup(bench: Workbench, { issues, objectRef }: TaskGroup): Sentence {
  const object = objectRef.label;
  const mismatches = issues.filter(headerMismatchOf);
  for (const issue of mismatches) {
    const counts = headerMismatchOf(issue);
    for (const { row } of placesOf(issue)) {
      bench.set(bench.row('KVz', row), {
        HeaderFibers: counts?.headerFibers && counts.detailFibers,
        HeaderBundles: counts?.headerBundles && counts.detailBundles,
      });
    }
  }
  if (bench.edits.cells.length > 0) return { code: 'COUNTS_ADOPTED', values: { object } };

  const waiting = issues
    .filter(needsConfirmation)
    .flatMap(placesOf)
    .flatMap(({ sheet: name, row }) => {
      const sheet = reviewedSheets.find((reviewed) => reviewed === name);
      return sheet ? { sheet, row } : [];
    });
  const sound = chooseSound(bench, waiting);
  for (const { sheet, row } of sound) bench.set(bench.row(sheet, row), { ReviewStatus: 'CONFIRMED' });
  if (bench.edits.cells.length === 0) throw new Impossible({ code: 'NOTHING_TO_CONFIRM' });
  if (sound.length === waiting.length) return { code: 'GROUP_CONFIRMED', values: { object } };
  return { code: 'GROUP_PARTLY_CONFIRMED', values: { object, count: sound.length, all: waiting.length } };
}
