import type { ActionOf, SpliceUpdate } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { findTargetKvz, freeTubes, type MeantTube, nameTubes } from './muffeTubes.ts';

/** Corrects splices of a closure, and confirms them. */
export function changeSplices(
  bench: Workbench,
  { muffeId, updates }: ActionOf<'UPDATE_MUFFE_SPLICES'>,
): Sentence {
  const muffe = bench.record('Muffe', muffeId);
  const spliced: MeantTube[] = [];
  for (const update of updates) {
    if (bench.row('SpliceMap', update.row).text('MuffeId') !== muffe.text('MuffeId')) {
      throw new Impossible({ code: 'UNKNOWN_OBJECT' });
    }
    const outgoing = { cableId: update.outgoingCableId, number: update.outgoingBd };
    if (update.operation === 'SET_RESERVE') keepTubes(bench, update.row, outgoing);
    else spliced.push(changeSplice(bench, update, outgoing), outgoing);
  }
  freeTubes(bench, muffe, spliced, new Set(updates.map(({ row }) => row)));
  return {
    code: 'SPLICES_CONFIRMED',
    values: { muffe: muffe.text('Designation'), count: updates.length },
  };
}

/** Gives the incoming tube. */
function changeSplice(
  bench: Workbench,
  update: Extract<SpliceUpdate, { operation: 'EDIT' }>,
  outgoing: MeantTube,
): MeantTube {
  const row = bench.row('SpliceMap', update.row);
  const incoming = { cableId: update.incomingCableId, number: update.incomingHkBd };
  const tubes = nameTubes(bench, incoming, outgoing);
  const isLedElsewhere = tubes.OutgoingCableId !== row.text('OutgoingCableId');
  bench.set(row, {
    ...tubes,
    SpliceType: update.spliceType,
    ...(isLedElsewhere && { TargetKvzId: findTargetKvz(bench, outgoing) }),
    ReferenceEvs: null,
    ReviewStatus: 'CONFIRMED',
  });
  return incoming;
}

/** What a row has spliced stays unspliced at both ends. */
function keepTubes(bench: Workbench, number: number, tube: MeantTube): void {
  const row = bench.row('SpliceMap', number);
  const { OutgoingCableId, OutgoingBd } = nameTubes(bench, tube, tube);
  const isNamedTwice =
    row.text('IncomingCableId') === OutgoingCableId && Number(row.text('IncomingHkBd')) === OutgoingBd;
  bench.set(row, {
    ...(isNamedTwice && { IncomingCableId: null, IncomingHkBd: null }),
    ...{ OutgoingCableId, OutgoingBd, SpliceType: 'RESERVE', ReviewStatus: 'CONFIRMED' },
  });
}
