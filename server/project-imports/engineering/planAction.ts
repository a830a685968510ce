/*
 * Hands an engineering action to the function that plans it, which puts its edits on the shared
 * workbench and returns a sentence about them. The caller then looks at the workbench: if it is
 * still untouched, askForChange takes the same workbench and action and supplies the sentence to
 * show instead. So planAction has to run first, and askForChange itself only reads.
 */
import type { EngineeringAction } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { MADE_POP_ID } from '../workbook/recordIds.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { addEvs } from './addEvs.ts';
import { allocateTubes } from './allocateTubes.ts';
import { assignEvs } from './assignEvs.ts';
import { changeCable } from './changeCable.ts';
import { changeObject } from './changeObject.ts';
import { changeReserve } from './changeReserve.ts';
import { askForEnds } from './changeRoute.ts';
import { changeSplices } from './changeSplices.ts';
import { confirmReserves } from './confirmReserves.ts';
import { definePop } from './definePop.ts';
import { excludeHouseDrops } from './excludeHouseDrops.ts';
import { fixCapacity } from './fixCapacity.ts';
import { normalizeFibers } from './normalizeFibers.ts';

/**
 * The two group actions are left out because they need the groups found in the draft, which
 * planCorrection looks up itself.
 */
export type PlannedAction = Exclude<EngineeringAction, { kind: 'CONFIRM_REVIEW_GROUP' | 'DEFER_GROUP' }>;

/** Adds the edits of an action to the workbench, and returns a sentence that describes them. */
export function planAction(bench: Workbench, action: PlannedAction): Sentence {
  // There is no default branch: with strict null checks, the return type makes the compiler report
  // a kind that has no case.
  switch (action.kind) {
    case 'DEFINE_POP':
      return definePop(bench, action);
    case 'UPDATE_CABLE_TOPOLOGY':
      return changeCable(bench, action);
    case 'FIX_CABLE_CAPACITY_OR_RENUMBER':
      return fixCapacity(bench, action);
    case 'UPDATE_OBJECT_METADATA':
      return changeObject(bench, action);
    case 'ADD_EVS':
      return addEvs(bench, action);
    case 'ASSIGN_EVS_BULK':
      return assignEvs(bench, action);
    case 'NORMALIZE_EVS_LOCAL_FIBERS':
      return normalizeFibers(bench, action);
    case 'UPDATE_MUFFE_SPLICES':
      return changeSplices(bench, action);
    case 'ALLOCATE_MUFFE_TUBES':
      return allocateTubes(bench, action);
    case 'EXCLUDE_HOUSE_DROPS':
      return excludeHouseDrops(bench, action);
    case 'CONFIRM_RESERVES_BULK':
      return confirmReserves(bench, action);
    case 'UPDATE_RESERVE_STATUS':
      return changeReserve(bench, action);
  }
}

/** Tells the user what to choose if an action would change nothing. */
export function askForChange(bench: Workbench, action: PlannedAction): Sentence {
  if (action.kind !== 'UPDATE_CABLE_TOPOLOGY') return { code: 'NOTHING_CHANGED' };
  const cable = bench.record('Cables', action.cableId).text('Designation');
  // Tested before MADE_POP_ID, so a missing far end is asked for even if the cable starts at that
  // POP.
  if (action.fromId === '' || action.toId === '') return askForEnds(cable, action);
  return { code: action.fromId === MADE_POP_ID ? 'POP_UNDEFINED' : 'NOTHING_CHANGED' };
}
