/*
 * Finds a short title for the object of an action. `findObject` yields either a finished name or
 * the place of a row, which `describeRows` then looks up in the draft.
 */
import type { RowPlace } from '../../records/workbookChanges.ts';
import type { FullImport } from '../modelOf.ts';
import { placeOfId } from '../workbook/recordIds.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { describeRows } from './describeRows.ts';
import type { PlannedAction } from './planAction.ts';

/**
 * Returns the name that an action's object had before the action, or the entered name of a POP or an EVS that the
 * action defines.
 */
export function nameObject(draft: FullImport, action: PlannedAction, language: IssueLanguage): string | null {
  const object = findObject(action);
  // A text is already the name. Without an object the result is null.
  if (typeof object !== 'object') return object ?? null;
  return describeRows(draft, language)(object)?.title ?? null;
}

function findObject(action: PlannedAction): RowPlace | string | undefined {
  switch (action.kind) {
    case 'DEFINE_POP':
      return action.popNumber;
    case 'ADD_EVS':
      return `EVS ${action.evsNumber}`;
    case 'CONFIRM_RESERVES_BULK':
      // The first reserve stands for the whole selection. An empty selection has no name.
      return action.rows[0];
    case 'UPDATE_RESERVE_STATUS':
      // The action itself carries the sheet and the row, so it serves as the place.
      return action;
    case 'UPDATE_OBJECT_METADATA':
      return placeOfId(action.objectId);
    case 'UPDATE_MUFFE_SPLICES':
    case 'ALLOCATE_MUFFE_TUBES':
    case 'EXCLUDE_HOUSE_DROPS':
      return placeOfId(action.muffeId);
    case 'UPDATE_CABLE_TOPOLOGY':
    case 'FIX_CABLE_CAPACITY_OR_RENUMBER':
    case 'ASSIGN_EVS_BULK':
    case 'NORMALIZE_EVS_LOCAL_FIBERS':
      return placeOfId(action.cableId);
  }
}
