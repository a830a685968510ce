/*
 * Applies a batch of splice edits to one closure and then confirms the rows that turn out right.
 * Each update becomes either a reserve or an edited splice, and the tubes of the edited ones are
 * collected for freeTubes. The confirmation has to come last, because it judges a preview of the
 * workbook that includes the edits made so far.
 */
import type { ActionOf, SpliceUpdate } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import type { Row } from '../Reading.ts';
import { toCount } from '../Survey.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { confirmSound } from './chooseSound.ts';
import { findTargetKvz, freeTubes, type MeantTube, nameTubes } from './muffeTubes.ts';

/** Corrects splices of a closure, and confirms those that contain no mistake afterwards. */
export function changeSplices(
  bench: Workbench,
  { muffeId, updates }: ActionOf<'UPDATE_MUFFE_SPLICES'>,
): Sentence {
  const muffe = bench.record('Muffe', muffeId);
  const spliced: MeantTube[] = [];
  for (const update of updates) {
    // The row number comes with the update, so it must be shown to belong to this closure before
    // anything is written to it.
    if (bench.row('SpliceMap', update.row).text('MuffeId') !== muffe.text('MuffeId')) {
      throw new Impossible({ code: 'UNKNOWN_OBJECT' });
    }
    const outgoing = { cableId: update.outgoingCableId, number: update.outgoingBd };
    if (update.operation === 'SET_RESERVE') keepTubes(bench, update.row, outgoing);
    else spliced.push(changeSplice(bench, update, outgoing), outgoing);
  }
  // Runs once after the loop, when the tubes of all edited splices are known, and gets the numbers
  // of all updated rows.
  freeTubes(bench, muffe, spliced, new Set(updates.map(({ row }) => row)));

  const rows = updates.map(({ row }) => ({ sheet: 'SpliceMap', row }) as const);
  const sound = new Set(confirmSound(bench, rows).map(({ row }) => row));
  const changed = new Set(bench.edits.cells.map(({ row }) => row));
  const confirmed = updates.filter(({ row }) => sound.has(row) && changed.has(row));
  const left = updates.filter(({ row }) => !sound.has(row) && changed.has(row));
  // With three rows confirmed and one left, the sentence reports three as confirmed. With none
  // confirmed and two left, it reports two as changed.
  const count = confirmed.length || left.length;
  return {
    code: confirmed.length > 0 ? 'SPLICES_CONFIRMED' : 'SPLICES_CHANGED',
    values: { muffe: muffe.text('Designation'), count },
  };
}

/** Returns the incoming tube. */
function changeSplice(
  bench: Workbench,
  update: Extract<SpliceUpdate, { operation: 'EDIT' }>,
  outgoing: MeantTube,
): MeantTube {
  const row = bench.row('SpliceMap', update.row);
  const incoming = { cableId: update.incomingCableId, number: update.incomingHkBd };
  const tubes = leaveUnread(row, nameTubes(bench, incoming, outgoing));
  // The default applies when leaveUnread has omitted the cable. The row then counts as not led
  // elsewhere, and its target cabinet isn't touched.
  const { OutgoingCableId = row.text('OutgoingCableId') } = tubes;
  const isLedElsewhere = OutgoingCableId !== row.text('OutgoingCableId');
  bench.set(row, {
    ...tubes,
    SpliceType: update.spliceType,
    ...(isLedElsewhere && { TargetKvzId: findTargetKvz(bench, outgoing) }),
    ReferenceEvs: null,
  });
  return incoming;
}

/** Turns a splice into a reserve, so that both of its tubes stay unspliced. */
function keepTubes(bench: Workbench, number: number, tube: MeantTube): void {
  const row = bench.row('SpliceMap', number);
  // The same tube is passed for both sides because just the outgoing half of the result is used.
  const { OutgoingCableId, OutgoingBd } = leaveUnread(row, nameTubes(bench, tube, tube));
  // If the incoming cells already name the tube that is kept, such as tube 7 of the same cable,
  // they are emptied. Otherwise the row would hold that tube on both sides.
  const isNamedTwice =
    row.text('IncomingCableId') === OutgoingCableId && Number(row.text('IncomingHkBd')) === OutgoingBd;
  bench.set(row, {
    ...(isNamedTwice && { IncomingCableId: null, IncomingHkBd: null }),
    ...{ OutgoingCableId, OutgoingBd, SpliceType: 'RESERVE' },
  });
}

/**
 * Omits empty values for cells that the editor couldn't read: it showed them as empty, so the user hasn't cleared
 * them.
 */
function leaveUnread(
  row: Row<'SpliceMap'>,
  { IncomingCableId, IncomingHkBd, OutgoingCableId, OutgoingBd }: ReturnType<typeof nameTubes>,
) {
  const isRead = (column: 'IncomingHkBd' | 'OutgoingBd') => toCount(row.text(column)) !== null;
  // A cable id of null is left out in any case. A tube number of null is still written if its cell
  // held a readable count, since the user then saw the number and removed it.
  return {
    ...(IncomingCableId !== null && { IncomingCableId }),
    ...((IncomingHkBd !== null || isRead('IncomingHkBd')) && { IncomingHkBd }),
    ...(OutgoingCableId !== null && { OutgoingCableId }),
    ...((OutgoingBd !== null || isRead('OutgoingBd')) && { OutgoingBd }),
  };
}
