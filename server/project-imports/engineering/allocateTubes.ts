/*
 * Adds rows to SpliceMap for chosen tubes of one cable at one closure, already marked as
 * confirmed. In reserve mode each tube gets a row of its own; otherwise each splice gets a row
 * that joins a source tube to a target tube. Either way the returned sentence names the closure,
 * the cable and the chosen tubes.
 */
import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { listNumbers } from '../listNumbers.ts';
import { keyOf } from '../recordKeys.ts';
import { nameTubesOf } from '../Tube.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { findTargetKvz, freeTubes, nameTubes, orderTubes } from './muffeTubes.ts';

/** Splices tubes that no row of their closure mentions, or keeps them in reserve. */
export function allocateTubes(bench: Workbench, action: ActionOf<'ALLOCATE_MUFFE_TUBES'>): Sentence {
  const { muffeId, cableId, tubes } = action;
  const muffe = bench.record('Muffe', muffeId);
  const cable = bench.record('Cables', cableId);
  const id = cable.text('CableId');
  // May be undefined, since a cable can have a row and still be missing from the model.
  const known = bench.model.cables.find(({ key }) => key === keyOf('Cables', id));
  const row = { MuffeId: muffe.text('MuffeId'), ReviewStatus: 'CONFIRMED' };
  const values = {
    muffe: muffe.text('Designation'),
    cable: cable.text('Designation'),
    tubes: nameTubesOf(known, listNumbers(tubes)),
  };
  if (action.mode === 'LOCAL_RESERVE_NO_EVS') {
    for (const tube of tubes) {
      // A reserve has no second tube; its own is named on the outgoing side, as in
      // `keepInReserve`.
      const cells = { OutgoingCableId: id, OutgoingBd: tube, SpliceType: 'RESERVE' };
      bench.add('SpliceMap', { ...row, ...cells });
    }
    return { code: 'TUBES_KEPT', values };
  }
  // Source tubes all belong to the action's cable, while each target names its own cable.
  const splices = action.splices.map(({ sourceTube, targetCableId, targetTube, spliceType }) => ({
    source: { cableId, number: sourceTube },
    target: { cableId: targetCableId, number: targetTube },
    spliceType,
  }));
  for (const { source, target, spliceType } of splices) {
    // Source and target only say how the user chose the tubes. `orderTubes` settles which is
    // incoming, and the cabinet is looked up from the outgoing one.
    const [incoming, outgoing] = orderTubes(bench, muffe, source, target);
    bench.add('SpliceMap', {
      ...row,
      ...nameTubes(bench, incoming, outgoing),
      SpliceType: spliceType,
      TargetKvzId: findTargetKvz(bench, outgoing),
    });
  }
  const targets = splices.map(({ target }) => target);
  // Runs after all splices were added, and for the targets only.
  freeTubes(bench, muffe, targets);
  return { code: 'TUBES_SPLICED', values };
}
