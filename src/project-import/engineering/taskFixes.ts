/*
 * Derives the one-click fixes of a task from its allowed actions, its type and its description
 * parameters. `fixesOf` first rules out tasks that aren't open, then appends a fix for each
 * condition that holds, so the order of the blocks is the order in which the fixes are offered.
 * Each fix carries a complete draft. The workspace is needed only for its unassigned reserves.
 */
import type { EngineeringDraft } from '../../core/contracts/engineeringActions.ts';
import type { EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import type { EngineeringWorkspace } from '../../core/contracts/engineeringWorkspace.ts';
import type { TextValues } from '../../translations/translate.ts';

/** An action that resolves a task with one click and a confirmation. */
export interface TaskFix {
  /** The last part of the label's key, below "projectImport.engineering.actions". */
  readonly name:
    | 'confirmKeepSpliceMap'
    | 'confirmAsInFile'
    | 'makeLocalMuffeReserveNoEvs'
    | 'confirmMeant'
    | 'normalizeLocalFibers'
    | 'excludeHouseDrops'
    | 'keepLocalMuffeReserveNoEvs'
    | 'renumberCableTubes'
    | 'increaseCableCapacity';
  /**
   * Values for the placeholders of the label. Only 'increaseCableCapacity' sets them, to name the
   * new fibre count.
   */
  readonly values?: TextValues;
  readonly draft: EngineeringDraft;
}

/**
 * Stands in when a task suggests no usable fibre count.
 */
const USUAL_FIBERS = 144;

/** Specific labels for tasks where the general label of a confirmation would say too little. */
const confirmations: ReadonlyMap<string, TaskFix['name']> = new Map([
  ['HEADER_DETAIL_MISMATCH', 'confirmKeepSpliceMap'],
  ['RECORD_MISNAMED', 'confirmMeant'],
]);

/** Returns the fixes that a task offers, starting with the recommended one. */
export function fixesOf(group: EngineeringGroup, { reserves }: EngineeringWorkspace): readonly TaskFix[] {
  const { id: groupId, type, objectRef, descriptionParams, resolutionState, dependsOnGroupIds } = group;
  // A deferred task keeps blocking the import until it is resolved, so it still offers its fixes.
  const isOpen = resolutionState === 'DEFERRED' ? dependsOnGroupIds.length === 0 : resolutionState === 'OPEN';
  // An open task offers its fixes even if it depends on others; only for a deferred one does a
  // dependency rule them out.
  if (!isOpen) return [];
  const allows = (kind: EngineeringDraft['kind']) => group.allowedActions.includes(kind);
  const fixes: TaskFix[] = [];
  if (allows('CONFIRM_REVIEW_GROUP')) {
    const name = confirmations.get(type) ?? 'confirmAsInFile';
    fixes.push({ name, draft: { kind: 'CONFIRM_REVIEW_GROUP', groupId } });
  }
  const tubes = readTubes(descriptionParams.tubesCsv);
  // Without a readable tube number the action would change nothing, so it isn't offered.
  if (type === 'MUFFE_UNALLOCATED_TUBES' && allows('ALLOCATE_MUFFE_TUBES') && tubes.length > 0) {
    // The closure named in the parameters takes precedence over the object of the task.
    const muffeId = String(descriptionParams.muffeId ?? objectRef.id);
    const cableId = String(descriptionParams.cableId ?? '');
    fixes.push({
      name: 'makeLocalMuffeReserveNoEvs',
      draft: { kind: 'ALLOCATE_MUFFE_TUBES', muffeId, cableId, mode: 'LOCAL_RESERVE_NO_EVS', tubes },
    });
  }
  if (allows('NORMALIZE_EVS_LOCAL_FIBERS')) {
    const draft = { kind: 'NORMALIZE_EVS_LOCAL_FIBERS', cableId: objectRef.id } as const;
    fixes.push({ name: 'normalizeLocalFibers', draft });
  }
  if (allows('EXCLUDE_HOUSE_DROPS')) {
    const draft = { kind: 'EXCLUDE_HOUSE_DROPS', muffeId: objectRef.id } as const;
    fixes.push({ name: 'excludeHouseDrops', draft });
  }
  // The rows come from the workspace rather than from the task, so the fix covers every unassigned
  // reserve of the import.
  if (allows('CONFIRM_RESERVES_BULK') && reserves.unassigned.length > 0) {
    const rows = reserves.unassigned.map(({ sheet, row }) => ({
      sheet: sheet === 'EVSSpliceMap' ? ('EVSSpliceMap' as const) : ('SpliceMap' as const),
      row,
    }));
    fixes.push({ name: 'keepLocalMuffeReserveNoEvs', draft: { kind: 'CONFIRM_RESERVES_BULK', rows } });
  }
  // Depends on the type alone, not on `allowedActions`, and offers two alternatives of the same
  // action that differ in their mode.
  if (type === 'CABLE_HK_BD_CAPACITY_EXCEEDED') {
    const fix = { kind: 'FIX_CABLE_CAPACITY_OR_RENUMBER', cableId: objectRef.id } as const;
    // '72' gives 72. A missing value or a text such as 'many' gives NaN, which is falsy like 0, so
    // 144 is used.
    const newRezizCount = Number(descriptionParams.suggestedRezizCount) || USUAL_FIBERS;
    fixes.push(
      { name: 'renumberCableTubes', draft: { ...fix, mode: 'RENUMBER_TUBES' } },
      {
        name: 'increaseCableCapacity',
        values: { fibers: newRezizCount },
        draft: { ...fix, mode: 'INCREASE_REZIZ_COUNT', newRezizCount },
      },
    );
  }
  return fixes;
}

/**
 * Reads a comma-separated list and skips what isn't a positive whole number: '3, 4,x,0' gives [3,
 * 4]. A missing value gives an empty list. Order and duplicates are kept.
 */
function readTubes(tubesCsv: string | number | undefined): number[] {
  return String(tubesCsv ?? '')
    .split(',')
    .map((entry) => entry.trim())
    .filter((entry) => /^\d+$/.test(entry) && Number(entry) > 0)
    .map(Number);
}
