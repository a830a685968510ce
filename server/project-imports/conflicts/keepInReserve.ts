/*
 * Carries out the decision to hold tubes of one cable in reserve, writing its changes to the given
 * workbench. The tubes' rows in EVSSpliceMap come first; SpliceMap follows only if the issue's
 * object is a closure. On both sheets, `findOwnRows` puts the rows that the issue points at ahead
 * of the others, so if several rows name a tube, the conflicting one is changed.
 */
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { keyOf } from '../recordKeys.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { findOwnRows } from './findOwnRows.ts';
import type { DecisionOf } from './planDecision.ts';

/**
 * `Survey` takes a row with a cassette or position as spliced even if its status is RESERVE, so
 * these cells have to be overwritten together with the status.
 */
const unplaced = {
  EvsId: null,
  EvsNumber: null,
  CassetteNumber: null,
  PositionCode: null,
  FiberRange: null,
  ReserveStatus: 'RESERVE',
  ReviewStatus: 'CONFIRMED',
};

/** Keeps tubes in reserve: unspliced at the POP, and at the closure if the conflict is about one. */
export function keepInReserve(
  bench: Workbench,
  { cableId, tubes }: Pick<DecisionOf<'SET_RESERVE_NO_POP'>, 'cableId' | 'tubes'>,
  issue: ImportIssue,
): void {
  const id = bench.record('Cables', cableId).text('CableId');
  const cable = bench.model.cables.find(({ key }) => key === keyOf('Cables', id));
  const pop = findOwnRows(bench, 'EVSSpliceMap', issue);
  const atPop = [...pop.own, ...pop.others].filter((row) => row.text('CableId') === id);
  for (const tube of tubes) {
    // Cells hold text, so `03` and `3` both match tube 3.
    const row = atPop.find(({ text }) => Number(text('HkBd')) === tube);
    // A tube without a row gets a new one only if its cable starts at a POP.
    if (row) bench.set(row, unplaced);
    else if (cable?.endA.kind === 'POP') bench.add('EVSSpliceMap', { CableId: id, HkBd: tube, ...unplaced });
  }

  const muffe = bench.rows('Muffe').find((row) => keyOf('Muffe', row.text('MuffeId')) === issue.objectKey);
  if (muffe === undefined) return;
  const reserve = { SpliceType: 'RESERVE', ReviewStatus: 'CONFIRMED' };
  const place = { MuffeId: muffe.text('MuffeId') };
  const { own, others } = findOwnRows(bench, 'SpliceMap', issue);
  const atMuffe = [...own, ...others].filter((row) => row.text('MuffeId') === place.MuffeId);
  for (const tube of tubes) {
    // A splice row names two tubes, and the one to reserve may stand on either side.
    const row = atMuffe.find(
      ({ text }) =>
        (text('IncomingCableId') === id && Number(text('IncomingHkBd')) === tube) ||
        (text('OutgoingCableId') === id && Number(text('OutgoingBd')) === tube),
    );
    if (row) bench.set(row, reserve);
    else bench.add('SpliceMap', { ...place, OutgoingCableId: id, OutgoingBd: tube, ...reserve });
  }
}
