/*
 * Checks that three views of an import agree: the issues of its model, the conflicts, and the
 * tasks of the engineering review. A sample concept becomes a draft through `toImport`, and the
 * views are computed anew from that draft, so corrections made in between show up in them. The
 * first tests compare finding ids before and after a cell is corrected or findings are deferred.
 * The table at the end applies changes to the sound concept and spells out the task and the
 * conflict that each finding leads to.
 */
import { describe, expect, it, test } from 'vitest';
import type { AnyColumn, SheetName } from '../records/sheets.ts';
import { describeConflicts } from './conflicts/describeConflicts.ts';
import { describeReview } from './engineering/describeReview.ts';
import { findGroups } from './engineering/findGroups.ts';
import { findingId } from './findings.ts';
import { type FullImport, modelOf } from './modelOf.ts';
import { type Concept, changeCell } from './samples/Concept.ts';
import { faultyConcept } from './samples/faultyConcept.ts';
import { soundConcept } from './samples/soundConcept.ts';
import { toImport } from './samples/toImport.ts';
import { twoPopsConcept } from './samples/twoPopsConcept.ts';
import { type Correction, correctImport } from './workbook/correctImport.ts';

/**
 * `row` counts as in the workbook, with the header as row 1, so 2 is the first line of data. The
 * column goes by its name here, while the edits of a correction take its letter.
 */
type Cell = readonly [sheet: SheetName, row: number, column: AnyColumn, value: string | number];

/**
 * Fixed values keep the runs repeatable. `newId` returns the same id at each call, so these
 * changes can't be told apart by id.
 */
const change = { userId: 'user-1', at: '2026-05-04T09:00:00.000Z', newId: () => 'id' };

/**
 * Changes the draft in place, so tests have to compute their views again afterwards. The defaults
 * edit and defer nothing. They are merged one level deep: a test that passes `edits` replaces the
 * whole object, and has to list `addedRows` and `removedRows`, too.
 */
function correct(draft: FullImport, correction: Partial<Correction>): void {
  correctImport(draft, change, 'de', {
    panel: 'ENGINEERING',
    action: '',
    objectLabel: null,
    summary: { code: 'CELL_CORRECTED' },
    reason: null,
    edits: { cells: [], addedRows: [], removedRows: [] },
    deferred: [],
    ...correction,
  });
}

/** The ids of the findings that block an import, as each panel lists them. */
function viewsOf(draft: FullImport) {
  // Tasks that merely inform don't block, so they are left out, just as the issues are limited to
  // the severity `ERROR`. All three lists are sorted because the tests compare their content, not
  // the order in which a panel shows it.
  const open = findGroups(draft, 'de').filter(({ severity }) => severity !== 'INFO');
  return {
    issues: modelOf(draft, 'de')
      .issues.filter(({ severity }) => severity === 'ERROR')
      .map(findingId)
      .sort(),
    conflicts: describeConflicts(draft, 'de')
      .conflicts.map(({ conflictId }) => conflictId)
      .sort(),
    tasks: open.flatMap(({ issues }) => issues.map(findingId)).sort(),
  };
}

describe('issues, conflicts and tasks', () => {
  it.each([
    ['a sound workbook', soundConcept, true],
    ['a faulty workbook', faultyConcept, false],
    ['a workbook with two POPs', twoPopsConcept, false],
  ])('contain the same findings for %s', (_, concept, canApply) => {
    const draft = toImport(concept);
    const { issues, conflicts, tasks } = viewsOf(draft);
    // Equal lists could still hold an id twice, and then a deferral by id would hit two findings
    // at once.
    expect(new Set(issues).size).toBe(issues.length);
    expect(conflicts).toEqual(issues);
    expect(tasks).toEqual(issues);
    expect(describeReview({ users: new Map() }, draft, 'de').canApply).toBe(canApply);
  });

  it('lose a finding at the same time when it is resolved', () => {
    const draft = toImport(faultyConcept);
    const before = viewsOf(draft).issues;
    const cells = [{ sheet: 'Cables', row: 5, column: 'I', value: 'gelb' }] as const;
    correct(draft, { edits: { cells, addedRows: [], removedRows: [] } });
    const { issues, conflicts, tasks } = viewsOf(draft);
    expect(before.filter((id) => !issues.includes(id))).toEqual([
      'UNKNOWN_MICRODUCT_COLOR Cables!5 MicroductColor',
    ]);
    expect([conflicts, tasks]).toEqual([issues, issues]);
  });

  it('are deferred together, and still block the import', () => {
    const draft = toImport(faultyConcept);
    // Looked up again at each call, since the state of the task follows from the changes in the
    // draft.
    const transit = () => findGroups(draft, 'de').find(({ type }) => type === 'MUFFE_TRANSIT_REVIEW');
    const deferredConflicts = () =>
      describeConflicts(draft, 'de').conflicts.flatMap(({ conflictId, deferred }) =>
        deferred ? `${conflictId}: ${deferred.reason}` : [],
      );
    // The empty default is there for the type checker. Without a transit task, the expectation
    // about its state would fail.
    const [first = '', ...others] = transit()?.issues.map(findingId) ?? [];
    correct(draft, { deferred: [first], reason: 'Foto fehlt' });
    expect(transit()).toMatchObject({ resolutionState: 'OPEN' });
    expect(deferredConflicts()).toEqual([`${first}: Foto fehlt`]);

    // This correction names just the other findings. The earlier deferral stays in force, so the
    // whole task now counts as deferred, and the conflicts add up to 1 + 2 = 3.
    correct(draft, { deferred: others, reason: 'Foto fehlt' });
    expect(transit()).toMatchObject({ resolutionState: 'DEFERRED', deferred: { reason: 'Foto fehlt' } });
    expect(deferredConflicts()).toHaveLength(3);
    expect(describeReview({ users: new Map() }, draft, 'de')).toMatchObject({ canApply: false });
  });
});

/**
 * Appends a line to a copy, as the other tests share the sound concept. Its `SpliceMap` fills the
 * rows 2 to 17, so a new line becomes row 18, the number in the expected task id.
 */
function addRow(sheet: SheetName, line: Concept[SheetName][number]): Concept {
  return { ...soundConcept, [sheet]: [...soundConcept[sheet], line] };
}

/**
 * Repeats a row at the end of its sheet. Row 5 is at index 3, since the header takes row 1 and
 * indexes start at 0. A row beyond the end would append an empty line.
 */
function copyRow(sheet: SheetName, row: number): Concept {
  return addRow(sheet, soundConcept[sheet][row - 2] ?? []);
}

/** The sound concept without one of its rows. */
function without(sheet: SheetName, row: number): Concept {
  // The rows below the removed one move up, so expected ids have to count the rows of that sheet
  // after the removal.
  return { ...soundConcept, [sheet]: soundConcept[sheet].filter((_, index) => index + 2 !== row) };
}

// Each entry gives a code, then either a finished concept or the cells to change in the sound one,
// and then the expected views as one string: task id, severity, editor, actions and conflict
// category. An empty list of cells means that the sound concept itself has the finding. Findings
// that merely inform have no conflict, so their string ends with the actions.
test.each<[code: string, concept: Concept | readonly Cell[], views: string]>([
  [
    'SOURCE_POP_REVIEW_REQUIRED',
    [['PoP', 2, 'ReviewStatus', 'REVIEW_REQUIRED']],
    'group:pop-root REVIEW_REQUIRED POP_EDITOR CONFIRM_REVIEW_GROUP POP_MISMATCH',
  ],
  ['ADDRESS_MISSING', [['PoP', 2, 'Address', '']], 'group:pop-root BLOCKER POP_EDITOR POP_MISMATCH'],
  [
    'ADDRESS_MISSING',
    [['KVz', 2, 'Address', '']],
    'group:ADDRESS_MISSING:KVz-2 BLOCKER OBJECT_EDITOR TOPOLOGY_INCOMPLETE',
  ],
  [
    'VALUE_UNKNOWN',
    [['Muffe', 2, 'MuffeType', 'T']],
    'group:OBJECT_EDITOR:Muffe-2 BLOCKER OBJECT_EDITOR TOPOLOGY_INCOMPLETE',
  ],
  [
    'REFERENCE_NOT_FOUND',
    [['Muffe', 2, 'SchachtId', 'S-9']],
    'group:cell:REFERENCE_NOT_FOUND Muffe schacht:S-9 SchachtId BLOCKER INFO_ONLY TOPOLOGY_INCOMPLETE',
  ],
  [
    'UNKNOWN_MICRODUCT_COLOR',
    [['Cables', 5, 'MicroductColor', 'neongelb']],
    'group:CABLE_ATTRIBUTE:Cables-5 BLOCKER CABLE_EDITOR TOPOLOGY_INCOMPLETE',
  ],
  [
    'REZIZ_COUNT_UNREADABLE',
    [['Cables', 5, 'RezizCount', 13]],
    'group:cells:REZIZ_COUNT_UNREADABLE Cables RezizCount BLOCKER INFO_ONLY TOPOLOGY_INCOMPLETE',
  ],
  [
    'INVALID_CABLE_ENDPOINTS',
    [['Connections', 3, 'ToId', '']],
    'group:cable:Cables-3 BLOCKER CABLE_EDITOR TOPOLOGY_INCOMPLETE',
  ],
  [
    'INVALID_CABLE_ENDPOINTS',
    without('Connections', 7),
    'group:cable:Cables-7 BLOCKER CABLE_EDITOR TOPOLOGY_INCOMPLETE',
  ],
  [
    'POP_REFERENCE_NOT_FOUND',
    [['Connections', 6, 'FromId', 'P-9']],
    'group:pop-root BLOCKER POP_EDITOR POP_MISMATCH',
  ],
  [
    'INVALID_CONNECTION_ORIENTATION',
    [['Connections', 3, 'ToId', 'M-1']],
    'group:CABLE_INCOMPATIBLE:Cables-3 BLOCKER CABLE_EDITOR TOPOLOGY_INCOMPLETE',
  ],
  [
    'AMBIGUOUS_CABLE_CONNECTION',
    copyRow('Connections', 5),
    'group:CABLE_EDITOR:Cables-5 BLOCKER CABLE_EDITOR TOPOLOGY_INCOMPLETE',
  ],
  [
    // All findings about a row without a known object form one task.
    'REFERENCE_NOT_FOUND',
    addRow('SpliceMap', ['M-7', 'K-17', 1, 'K-18', 1, 'SPLICE', 'KVz-9', '', '', 'CONFIRMED', '']),
    'group:rows:SpliceMap-18 BLOCKER INFO_ONLY TOPOLOGY_INCOMPLETE',
  ],
  [
    'CONNECTION_TYPE_MISMATCH',
    [['Connections', 3, 'ConnectionType', 'LOOP']],
    'group:CABLE_ATTRIBUTE:Cables-3 BLOCKER CABLE_EDITOR TOPOLOGY_INCOMPLETE',
  ],
  [
    'SOURCE_CONNECTION_REVIEW_REQUIRED',
    [['Connections', 3, 'ReviewStatus', 'REVIEW_REQUIRED']],
    'group:cable-review REVIEW_REQUIRED CABLE_EDITOR CONFIRM_REVIEW_GROUP TOPOLOGY_INCOMPLETE',
  ],
  [
    'HEADER_DETAIL_MISMATCH',
    [['KVz', 2, 'HeaderBundles', 3]],
    'group:HEADER_DETAIL_MISMATCH:KVz-2 REVIEW_REQUIRED CABLE_EDITOR CONFIRM_REVIEW_GROUP TOPOLOGY_INCOMPLETE',
  ],
  [
    'SOURCE_SPLICE_REVIEW_REQUIRED',
    [['SpliceMap', 2, 'ReviewStatus', 'REVIEW_REQUIRED']],
    'group:muffe-splice:Muffe-2 REVIEW_REQUIRED MUFFE_SPLICE_EDITOR CONFIRM_REVIEW_GROUP SPLICE_REVIEW_CONFLICT',
  ],
  [
    'SOURCE_SPLICE_REVIEW_REQUIRED',
    [['SpliceMap', 4, 'ReviewStatus', 'REVIEW_REQUIRED']],
    'group:MUFFE_TRANSIT_REVIEW:Muffe-2 REVIEW_REQUIRED MUFFE_SPLICE_EDITOR CONFIRM_REVIEW_GROUP SPLICE_REVIEW_CONFLICT',
  ],
  [
    'SOURCE_SPLICE_REVIEW_REQUIRED',
    [['SpliceMap', 8, 'ReviewStatus', 'REVIEW_REQUIRED']],
    'group:reserves REVIEW_REQUIRED RESERVE_EDITOR CONFIRM_RESERVES_BULK UNASSIGNED_RESERVE_REVIEW',
  ],
  [
    'UNKNOWN_SPLICE_STATUS',
    [['SpliceMap', 3, 'SpliceType', 'SPLEISS']],
    'group:MUFFE_SPLICE_EDITOR:Muffe-2 BLOCKER MUFFE_SPLICE_EDITOR SPLICE_REVIEW_CONFLICT',
  ],
  [
    'TUBE_USED_TWICE',
    [['SpliceMap', 3, 'IncomingHkBd', 1]],
    'group:MUFFE_SPLICE_EDITOR:Muffe-2 BLOCKER MUFFE_SPLICE_EDITOR SPLICE_REVIEW_CONFLICT',
  ],
  [
    'UNALLOCATED_TUBE',
    without('SpliceMap', 9),
    'group:muffe-unallocated:Muffe-2:Cables-2 BLOCKER MUFFE_SPLICE_EDITOR ALLOCATE_MUFFE_TUBES UNASSIGNED_RESERVE_REVIEW',
  ],
  ['HOUSE_DROP_NO_OUTGOING_CABLE', [], 'group:MUFFE_HOUSE_DROPS:Muffe-4 INFO INFO_ONLY EXCLUDE_HOUSE_DROPS'],
  [
    'UNALLOCATED_TUBE',
    without('EVSSpliceMap', 9),
    'group:POP_UNALLOCATED_TUBES:Cables-2 BLOCKER EVS_EDITOR CONFIRM_REVIEW_GROUP EVS_ALLOCATION_CONFLICT',
  ],
  [
    'SOURCE_EVS_REVIEW_REQUIRED',
    [['EVSSpliceMap', 2, 'ReviewStatus', 'REVIEW_REQUIRED']],
    'group:EVS_REVIEW:Cables-2 REVIEW_REQUIRED EVS_EDITOR CONFIRM_REVIEW_GROUP EVS_ALLOCATION_CONFLICT',
  ],
  [
    'SOURCE_EVS_REVIEW_REQUIRED',
    [['EVSSpliceMap', 8, 'ReviewStatus', 'REVIEW_REQUIRED']],
    'group:reserves REVIEW_REQUIRED RESERVE_EDITOR CONFIRM_RESERVES_BULK UNASSIGNED_RESERVE_REVIEW',
  ],
  [
    'SOURCE_UNASSIGNED_TUBE',
    [
      ['EVSSpliceMap', 8, 'ReserveStatus', 'UNASSIGNED'],
      ['EVSSpliceMap', 8, 'ReviewStatus', ''],
    ],
    'group:reserves REVIEW_REQUIRED RESERVE_EDITOR CONFIRM_RESERVES_BULK UNASSIGNED_RESERVE_REVIEW',
  ],
  [
    'ACTIVE_SPLICE_MISSING_POP_EVS',
    [['EVSSpliceMap', 3, 'PositionCode', '']],
    'group:evs:Cables-2 BLOCKER EVS_EDITOR EVS_ALLOCATION_CONFLICT',
  ],
  [
    'DUPLICATE_EVS_POSITION',
    [['EVSSpliceMap', 3, 'PositionCode', 'A']],
    'group:EVS_CONFLICT:Cables-2 BLOCKER EVS_EDITOR EVS_SLOT_DUPLICATE',
  ],
  [
    'AMBIGUOUS_EVS_VALUE',
    [['EVSSpliceMap', 3, 'FiberRange', '5–9']],
    'group:EVS_VALUE_MISMATCH:Cables-2 BLOCKER EVS_EDITOR EVS_ALLOCATION_CONFLICT',
  ],
  [
    'EVS_LOCAL_CASSETTE_FIBERS',
    [['EVSSpliceMap', 4, 'FiberRange', '1–12']],
    'group:EVS_LOCAL_FIBERS:Cables-2 INFO EVS_EDITOR NORMALIZE_EVS_LOCAL_FIBERS',
  ],
  [
    'EVS_HK_BD_OUT_OF_RANGE',
    [['EVSSpliceMap', 10, 'HkBd', 3]],
    'group:CABLE_HK_BD_CAPACITY_EXCEEDED:Cables-6 BLOCKER INFO_ONLY FIX_CABLE_CAPACITY_OR_RENUMBER EVS_ALLOCATION_CONFLICT',
  ],
  [
    'EVS_HK_BD_OUT_OF_RANGE',
    [['SpliceMap', 3, 'OutgoingBd', 3]],
    'group:MUFFE_SPLICE_EDITOR:Muffe-2 BLOCKER MUFFE_SPLICE_EDITOR SPLICE_REVIEW_CONFLICT',
  ],
])('offers a task and a conflict for %s', (code, given, views) => {
  // Cells are changed one after the other, each in the result of the previous change. The cast is
  // needed because `Array.isArray` doesn't rule out read-only arrays for the other branch.
  const concept = Array.isArray(given)
    ? given.reduce<Concept>((changed, cell: Cell) => changeCell(changed, ...cell), soundConcept)
    : (given as Concept);
  const draft = toImport(concept);
  const group = findGroups(draft, 'de').find(({ issues }) => issues.some((issue) => issue.code === code));
  const conflict = describeConflicts(draft, 'de').conflicts.find(({ problemCode }) => problemCode === code);
  const actions = group?.allowedActions.filter((action) => action !== 'DEFER_GROUP') ?? [];
  const told = [group?.id, group?.severity, group?.allowedEditor, ...actions, conflict?.category];
  // Leaving out empty parts lets a missing conflict or an empty list of actions vanish without a
  // gap. A missing task shortens the string, too, and so fails the comparison.
  expect(told.filter(Boolean).join(' ')).toBe(views);
});
