import type { ConflictSet, FreeEvsSlot, UniversalConflict } from '../../core/contracts/importWorkbook.ts';

/** A conflict about two tubes of a main cable that have no position at the POP. */
export const testConflict: UniversalConflict = {
  conflictId: 'conflict-1',
  objectLabel: 'M1 · HK 1',
  address: 'Lindenweg 2',
  category: 'EVS_ALLOCATION_CONFLICT',
  cableLabel: 'HK 1',
  cableId: 'Cables-2',
  tubes: [3, 4],
  originalValue: 'REVIEW_REQUIRED',
  problemCode: 'ACTIVE_SPLICE_MISSING_POP_EVS',
  problemDetail: 'HK-Bd 3 und 4 von HK 1 sind gespleißt, haben im PoP aber keine EVS-Position.',
  technicalIds: ['K-1', 'M-1'],
  sourceRows: [
    { sheet: 'SpliceMap', row: 4, column: 'J', currentValue: 'REVIEW_REQUIRED' },
    { sheet: 'EVSSpliceMap', row: 1, currentValue: '' },
    { sheet: 'SpliceMap', row: 5, currentValue: '' },
  ],
  allowedActions: [
    'DEFER_REVIEW',
    'EDIT_VALUES',
    'ASSIGN_POP_SPLICE',
    'SET_RESERVE_NO_POP',
    'CONFIRM_EXISTING',
  ],
  suggestedReserveStatus: 'ACTIVE',
};

const slot: FreeEvsSlot = {
  popId: 'PoP-2',
  evsId: 'EVS-2',
  evsNumber: 1,
  cassetteNumber: 2,
  positionCode: 'A',
  rezizStart: 25,
  rezizEnd: 36,
};

export const testConflicts: ConflictSet = {
  isUniversal: true,
  multiPopBlocked: false,
  detectedPops: [],
  singlePopLabel: 'PoP-01',
  singlePopId: 'PoP-2',
  summary: { totalConflicts: 1, freeEvsSlotCount: 3 },
  conflicts: [testConflict],
  freeEvsSlots: [
    slot,
    { ...slot, positionCode: 'B', rezizStart: 37, rezizEnd: 48, occupiedByCableIds: ['Cables-2'] },
    {
      ...slot,
      evsId: 'EVS-3',
      evsNumber: 2,
      popId: '',
      occupiedByCableIds: ['Cables-6'],
      occupiedByCables: ['VK 202'],
    },
  ],
  cablesCatalog: [
    { id: 'Cables-4', designation: 'HK 3', rezizCount: 48, isPopCable: false },
    { id: 'Cables-2', designation: 'HK 1', rezizCount: 96, isPopCable: true },
    { id: 'Cables-6', designation: 'VK 202', rezizCount: 24, isPopCable: true },
  ],
};
