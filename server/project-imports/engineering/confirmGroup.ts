/*
 * Resolves a group of issues in one step, trying four remedies in a fixed order: renaming records,
 * adopting counts, keeping loose tubes in reserve, and confirming rows. The first one that applies
 * returns its own sentence, and the later ones don't run. Whether counts were adopted or rows
 * confirmed is read from the untouched state of the bench, so the function expects a bench without
 * earlier edits.
 */
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { sheetColumns } from '../../records/sheets.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { keepInReserve } from '../conflicts/keepInReserve.ts';
import { headerMismatchOf, looseTubesOf, needsConfirmation, placesOf } from '../findings.ts';
import { listNumbers } from '../listNumbers.ts';
import { nameTubesOf } from '../Tube.ts';
import { findIds } from '../workbook/recordIds.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { confirmSound, isReviewed } from './chooseSound.ts';
import { listNames } from './describeTask.ts';
import type { TaskGroup } from './findGroups.ts';

/**
 * Confirms everything in a task that contains no mistake. For some tasks, it instead adopts the numbers that a
 * cabinet's splices yield, keeps tubes in reserve that the POP's rows don't mention, or gives records the ids that
 * other rows use.
 */
export function confirmGroup(bench: Workbench, { issues, objectRef, misnamed }: TaskGroup): Sentence {
  const object = objectRef.label;
  for (const { sheet, row, id } of misnamed) {
    bench.set(bench.row(sheet, row), { [sheetColumns[sheet][0]]: id });
  }
  if (misnamed.length > 0) {
    const id = listNames(misnamed.map((record) => record.id));
    const written = listNames(misnamed.map((record) => record.written));
    return { code: 'RECORD_RENAMED', values: { object, id, written } };
  }
  for (const issue of issues) {
    const counts = headerMismatchOf(issue);
    if (!counts) continue;
    for (const { row } of placesOf(issue)) {
      // A count that is null or 0 in the header is passed on as it is, and a filled one is
      // replaced: 96 in the header and 144 in the splices gives 144.
      bench.set(bench.row('KVz', row), {
        HeaderFibers: counts.headerFibers && counts.detailFibers,
        HeaderBundles: counts.headerBundles && counts.detailBundles,
      });
    }
  }
  if (!bench.isUntouched) return { code: 'COUNTS_ADOPTED', values: { object } };

  const loose = issues.find(looseTubesOf);
  if (loose) return keepLooseTubes(bench, loose);

  const waiting = issues.filter(needsConfirmation).flatMap(placesOf).filter(isReviewed);
  const sound = confirmSound(bench, waiting);
  // If mistakes leave no unconfirmed row, confirmSound has already thrown the reasons. This covers
  // the remaining cases, such as a group without waiting rows.
  if (bench.isUntouched) throw new Impossible({ code: 'NOTHING_TO_CONFIRM' });
  // Comparing lengths is enough, because the sound rows are a filtered copy of the waiting ones.
  if (sound.length === waiting.length) return { code: 'GROUP_CONFIRMED', values: { object } };
  return { code: 'GROUP_PARTLY_CONFIRMED', values: { object, count: sound.length, all: waiting.length } };
}

function keepLooseTubes(bench: Workbench, issue: ImportIssue): Sentence {
  const { pops, cables } = bench.model;
  const { cableKey = '', tubes = [] } = looseTubesOf(issue) ?? {};
  // The issue names the cable by its model key, which is translated here into the id used in the
  // workbook.
  keepInReserve(bench, { cableId: findIds(bench.model)(cableKey), tubes }, issue);
  const cable = cables.find(({ key }) => key === cableKey);
  return {
    code: 'TUBES_KEPT',
    values: {
      muffe: pops.find(({ key }) => key === issue.objectKey)?.designation ?? '—',
      cable: cable?.cableDesignation ?? '—',
      tubes: nameTubesOf(cable, listNumbers(tubes)),
    },
  };
}
