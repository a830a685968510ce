import type { Sentence } from '../../records/writeSentence.ts';
import { headerMismatchOf, needsConfirmation, placesOf } from '../findings.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import type { TaskGroup } from './findGroups.ts';

const reviewedSheets = ['PoP', 'Connections', 'SpliceMap', 'EVSSpliceMap'] as const;

/** Says of everything in a task that it's right; of a cabinet's own counts, that its splices are. */
export function confirmGroup(bench: Workbench, { issues, objectRef }: TaskGroup): Sentence {
  for (const issue of issues) {
    const counts = headerMismatchOf(issue);
    for (const { sheet, row } of placesOf(issue)) {
      const reviewed = reviewedSheets.find((name) => name === sheet);
      if (reviewed && needsConfirmation(issue)) {
        bench.set(bench.row(reviewed, row), { ReviewStatus: 'CONFIRMED' });
      } else if (counts) {
        bench.set(bench.row('KVz', row), {
          HeaderFibers: counts.headerFibers && counts.detailFibers,
          HeaderBundles: counts.headerBundles && counts.detailBundles,
        });
      }
    }
  }
  if (bench.edits.cells.length === 0) throw new Impossible({ code: 'NOTHING_TO_CONFIRM' });
  const isAboutCounts = issues.some(headerMismatchOf);
  return { code: isAboutCounts ? 'COUNTS_ADOPTED' : 'GROUP_CONFIRMED', values: { object: objectRef.label } };
}
