/*
 * Carries out the decision about a single reserve tube in one of three ways. A confirmation is
 * handed to the bulk function as a list of one row, and returns that function's sentence.
 * Otherwise the shape of the action decides: with an EVS number the tube is placed at a POP
 * position, without one it is spliced in a closure.
 */
import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { confirmReserves } from './confirmReserves.ts';
import { findMuffeReserve, findPopReserve } from './findReserve.ts';
import { findTargetKvz, freeTubes, leadsToMuffe, nameTubes, orderTubes } from './muffeTubes.ts';
import { placeOnEvs } from './placeOnEvs.ts';

/** Decides about one tube in reserve: confirms it as such, or splices it. */
export function changeReserve(bench: Workbench, action: ActionOf<'UPDATE_RESERVE_STATUS'>): Sentence {
  if (action.targetMode === 'CONFIRM_RESERVE') return confirmReserves(bench, { rows: [action] });
  if ('evsNumber' in action) {
    const { evsNumber, cassetteNumber, positionCode } = action;
    const position = { evsNumber, cassetteNumber, positionCode, reserveStatus: 'ACTIVE' } as const;
    bench.set(findPopReserve(bench, action.row), placeOnEvs(bench, position));
  } else spliceReserve(bench, action);
  return { code: 'RESERVE_SPLICED' };
}

function spliceReserve(
  bench: Workbench,
  action: Extract<ActionOf<'UPDATE_RESERVE_STATUS'>, { incomingCableId: string }>,
): void {
  const row = findMuffeReserve(bench, action.row);
  const muffe = bench.find('Muffe', row.text('MuffeId'));
  const partner = { cableId: action.incomingCableId, number: action.incomingHkBd };
  const reserve = { cableId: action.outgoingCableId, number: action.outgoingBd };
  // The pair that orderTubes returns decides which tube is written as incoming, whatever the field
  // names in the action say. The type and target cabinet below therefore follow from this outgoing
  // tube.
  const [incoming, outgoing] = orderTubes(bench, muffe, partner, reserve);
  bench.set(row, {
    ...nameTubes(bench, incoming, outgoing),
    SpliceType: leadsToMuffe(bench, outgoing) ? 'TRANSIT' : 'SPLICE',
    TargetKvzId: findTargetKvz(bench, outgoing),
    ReferenceEvs: null,
    ReviewStatus: 'CONFIRMED',
  });
  freeTubes(bench, muffe, [partner], new Set([row.number]));
}
