/*
 * Collects the tubes that are kept in reserve, from the splice rows of the closures and from the
 * EVS uses at the POP. Both lists give each reserve the same shape, and its scope depends on the
 * review status alone. describeReserves then sorts them by that scope: confirmed ones stay with
 * their place, the rest are put together as unassigned.
 */
import type {
  EngineeringReserve,
  EngineeringReserves,
} from '../../../src/core/contracts/engineeringWorkspace.ts';
import { joinMuffe } from '../../../src/core/display/joinMuffe.ts';
import { countPlans } from '../countPlans.ts';
import { keyOf } from '../recordKeys.ts';
import { type Survey, statusOf, toCount } from '../Survey.ts';
import { idOfRow } from '../workbook/recordIds.ts';

/** Lists the tubes without a splice, at the closures and at the POP. */
export function describeReserves(survey: Survey): EngineeringReserves {
  const atMuffes = listAtMuffes(survey);
  const atPop = listAtPop(survey);
  // Active splices are counted from the model's plans, not from the rows that are read here.
  const { muffeSplices, popSplices } = countPlans(survey.model);
  const isDecided = ({ scope }: EngineeringReserve) => scope !== 'UNASSIGNED';
  return {
    muffeLocal: atMuffes.filter(isDecided),
    popReserves: atPop.filter(isDecided),
    unassigned: [...atMuffes, ...atPop].filter((reserve) => !isDecided(reserve)),
    activeSpliceCount: muffeSplices + popSplices,
  };
}

function listAtMuffes(survey: Survey): EngineeringReserve[] {
  const { model, idOf } = survey;
  const muffes = new Map(model.muffes.map((muffe) => [muffe.key, muffe]));
  const kvzNumbers = new Map(model.kvzs.map(({ key, number }) => [key, number]));
  return survey.rows('SpliceMap').flatMap((row) => {
    if (row.text('SpliceType').toUpperCase() !== 'RESERVE') return [];
    const muffe = muffes.get(keyOf('Muffe', row.text('MuffeId')));
    // A reserve may name either side of a splice, and the outgoing one takes precedence. The tube
    // number further down must be taken from the same side, or it would belong to the other cable.
    const isOutgoing = row.text('OutgoingCableId') !== '';
    const cable = survey.cable(row.text(isOutgoing ? 'OutgoingCableId' : 'IncomingCableId'));
    const reviewStatus = statusOf(row);
    return {
      id: idOfRow({ sheet: 'SpliceMap', row: row.number }),
      sheet: 'SpliceMap',
      row: row.number,
      scope: reviewStatus === 'CONFIRMED' ? 'MUFFE_LOCAL' : 'UNASSIGNED',
      objectLabel: muffe ? joinMuffe(muffe.schachtNumber, muffe.designation) : row.text('MuffeId'),
      cableLabel: cable?.cableDesignation ?? '',
      cableId: cable ? idOf(cable.key) : '',
      tubeNumber: toCount(row.text(isOutgoing ? 'OutgoingBd' : 'IncomingHkBd')),
      kvzLabel: kvzNumbers.get(keyOf('KVz', row.text('TargetKvzId'))) ?? '',
      note: row.text('Note'),
      reviewStatus,
    };
  });
}

function listAtPop({ evsUses, idOf, labelOf }: Survey): EngineeringReserve[] {
  return evsUses.flatMap(({ row, cable, hkBd, status, isSpliced }) => {
    // At the POP, every use that isn't spliced is listed, whether the source calls it a reserve or
    // says nothing.
    if (isSpliced) return [];
    // A tube with neither a decision nor a review status must be put up for review. As soon as the
    // row has a review status, that status counts instead.
    const isOpen = status === 'UNASSIGNED' && row.text('ReviewStatus') === '';
    const reviewStatus = isOpen ? 'REVIEW_REQUIRED' : statusOf(row);
    return {
      id: idOfRow({ sheet: 'EVSSpliceMap', row: row.number }),
      sheet: 'EVSSpliceMap',
      row: row.number,
      scope: reviewStatus === 'CONFIRMED' ? 'POP_RESERVE' : 'UNASSIGNED',
      objectLabel: cable ? labelOf(cable.endA) : '',
      cableLabel: cable?.cableDesignation ?? '',
      cableId: cable ? idOf(cable.key) : '',
      tubeNumber: hkBd,
      kvzLabel: cable?.endB.kind === 'KVZ' ? labelOf(cable.endB) : '',
      note: row.text('Note'),
      reviewStatus,
    };
  });
}
