/*
 * Damages the sound sample concept in one cell or one row at a time and plays a user who accepts
 * the first suggestion again and again. Each damaged concept is opened like an upload, and
 * pressFirst then changes that draft in place until it finds nothing to accept or the limit of
 * presses is reached. A mistake fails the test if its new issues have all gone while the project
 * still differs from the sound one. Issues are therefore compared by id with those of the sound
 * concept, and projects by a text that ignores keys and order.
 */
import { expect, test } from 'vitest';
import { EngineeringAction } from '../../src/core/contracts/engineeringActions.ts';
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import { fixesOf } from '../../src/project-import/engineering/taskFixes.ts';
import { type AnyColumn, type SheetName, sheetColumns, sheetNames } from '../records/sheets.ts';
import { describeWorkspace } from './engineering/describeWorkspace.ts';
import { findGroups, type TaskGroup } from './engineering/findGroups.ts';
import { checkAction, runAction } from './engineering/runAction.ts';
import { suggestEvs } from './engineering/suggestEvs.ts';
import { findingId, placesOf } from './findings.ts';
import { labelRecords } from './labelPlaces.ts';
import { type FullImport, modelOf } from './modelOf.ts';
import { surveyOf } from './Survey.ts';
import { type Concept, changeCell } from './samples/Concept.ts';
import { soundConcept } from './samples/soundConcept.ts';
import { toImport } from './samples/toImport.ts';
import { unifyIds } from './unifyIds.ts';
import { correctImport } from './workbook/correctImport.ts';
import { editCells } from './workbook/correctRows.ts';
import { describeRows } from './workbook/describeRows.ts';

const change = { userId: 'user-1', at: '2026-05-04T09:00:00.000Z', newId: () => 'id' };
/**
 * Ends the loop if suggestions keep undoing or repeating each other. A draft that still has a new
 * issue after 40 presses passes, since the user is still told about the mistake.
 */
const MOST_PRESSES = 40;

/** Typical mistakes of hurried planners in a single cell, and below in a whole row. */
const slips: Readonly<Record<string, (value: string, below: string) => string>> = {
  missing: () => '',
  'equal to the value below': (_, below) => below,
  'without the last letter': (value) => value.slice(0, -1),
  'with an extra digit': (value) => `${value}1`,
  'one too high': (value) => (/^\d+$/.test(value) ? String(Number(value) + 1) : value),
};
const mishaps: Readonly<Record<string, (lines: Concept[SheetName], at: number) => Concept[SheetName]>> = {
  missing: (lines, at) => lines.filter((_, index) => index !== at),
  // The copy goes to the end, so that the other rows keep their numbers.
  copied: (lines, at) => [...lines, ...lines.slice(at, at + 1)],
  'with the id of the next row': (lines, at) =>
    lines.map((line, index) =>
      index === at ? line.with(0, lines[(at + 1) % lines.length]?.[0] ?? '') : line,
    ),
  'with its id and that of the next row swapped': (lines, at) => swapCells(lines, at, 0),
  'with its name and that of the next row swapped': (lines, at) => swapCells(lines, at, 1),
};

/**
 * Swaps one column between a row and the next one. The last row swaps with the first, and a lone
 * row swaps with itself and stays as it is.
 */
function swapCells(lines: Concept[SheetName], at: number, column: number): Concept[SheetName] {
  const next = (at + 1) % lines.length;
  return lines.map((line, index) => {
    const other = lines[index === at ? next : at];
    return index === at || index === next ? line.with(column, other?.[column] ?? '') : line;
  });
}

test.each(sheetNames)(
  'restores the author’s project, or leaves an issue open, if the first suggestions for a mistake in %s are accepted',
  (sheet) => {
    const sound = open(soundConcept);
    // The sound concept may have open issues of its own. They are subtracted below, so that an
    // issue counts as a sign of the mistake only if the mistake brought it about.
    const [known, meant] = [new Set(listOpen(sound)), describeProject(sound)];
    const isTold = (draft: FullImport) => listOpen(draft).some((id) => !known.has(id));
    const silent = [...listMistakes(sheet)].filter(([, concept]) => {
      const draft = open(concept);
      // A mistake that contradicts nothing can't be detected.
      if (!isTold(draft)) return false;
      // The presses go on even after the new issues are gone, because pressFirst takes up any open
      // task. A refusal ends them early.
      for (let presses = 0; presses < MOST_PRESSES && pressFirst(draft); presses += 1);
      return !isTold(draft) && describeProject(draft) !== meant;
    });
    expect(silent.map(([name]) => name)).toEqual([]);
  },
);

/** Yields each mistake in each column, always in another row. */
function* listMistakes(sheet: SheetName): Generator<readonly [name: string, Concept]> {
  const lines = soundConcept[sheet];
  const columns: readonly AnyColumn[] = sheetColumns[sheet];
  let turn = 0;
  for (const [index, column] of columns.entries()) {
    for (const [name, slip] of Object.entries(slips)) {
      turn += 1;
      // Empty cells are passed over, since most slips need a value to spoil. With 4 filled rows,
      // turns 1 to 4 choose entries 1, 2, 3 and 0. In an empty column the remainder is NaN, which
      // finds nothing, and the first row is taken.
      const filled = [...lines.keys()].filter((at) => lines[at]?.[index] !== '');
      const at = filled[turn % filled.length] ?? 0;
      const [value, below] = [at, at + 1].map((line) => String(lines[line % lines.length]?.[index] ?? ''));
      // A slip can leave the value as it was, such as "one too high" for a word. The concept then
      // raises no new issue, and the test passes over it.
      const written = slip(value ?? '', below ?? '');
      yield [`${column} ${at + 2} ${name}`, changeCell(soundConcept, sheet, at + 2, column, written)];
    }
  }
  for (const [name, mishap] of Object.entries(mishaps)) {
    for (const at of lines.keys()) {
      yield [`row ${at + 2} ${name}`, { ...soundConcept, [sheet]: mishap(lines, at) }];
    }
  }
}

/** Returns an import as it is after the upload. */
function open(concept: Concept): FullImport {
  const draft = toImport(concept);
  return { ...draft, source: { ...draft.source, sheets: unifyIds(draft.source.sheets) } };
}

function listOpen(draft: FullImport): string[] {
  return modelOf(draft, 'de').issues.flatMap((issue) => (issue.severity === 'INFO' ? [] : findingId(issue)));
}

/** Describes everything that a project consists of, regardless of order and ids. */
function describeProject(draft: FullImport): string {
  const { project, pops, schachts, muffes, kvzs, cables, evsUnits, muffePlans, popPlans } = modelOf(
    draft,
    'de',
  );
  const labels = labelRecords({ pops, schachts, muffes, kvzs, cables, evsUnits });
  // These fields follow from ids or from the place in the sheet: lineIdentifier is usually the
  // cable's id, and logicalGroup falls back to it. A repaired row may differ in them and still
  // mean the same project.
  const unimportant = ['key', 'lineage', 'lineIdentifier', 'logicalGroup'];
  const describe = (_: string, value: unknown) => {
    if (typeof value === 'string') return labels.get(value) ?? value;
    // Items become text before they are sorted, because the default sort would see every object as
    // the same string. The lists [2, 1] and [1, 2] both end up as ["1", "2"].
    if (Array.isArray(value)) return value.map((item) => JSON.stringify(item, describe)).sort();
    if (typeof value !== 'object' || value === null) return value;
    return Object.fromEntries(Object.entries(value).filter(([name]) => !unimportant.includes(name)));
  };
  const records = { project, pops, schachts, muffes, kvzs, cables, evsUnits, muffePlans, popPlans };
  return JSON.stringify(records satisfies Partial<ImportModel>, describe);
}

/**
 * Carries out the first suggestion of the first task that has one: a fix, a value for its cell, or positions at the
 * POP.
 */
function pressFirst(draft: FullImport): boolean {
  // The tasks are listed anew for each press, since the previous one may have solved or changed
  // several. Within a press, the first success ends the search.
  const tasks = findGroups(draft, 'de').filter(({ severity }) => severity !== 'INFO');
  return tasks.some((task) => fix(draft, task) || acceptValue(draft, task) || acceptPositions(draft, task));
}

function fix(draft: FullImport, task: TaskGroup): boolean {
  const [first] = fixesOf(task, describeWorkspace(draft, 'de'));
  return first !== undefined && run(draft, first.draft);
}

function run(draft: FullImport, wanted: object): boolean {
  const isConfirmation = 'kind' in wanted && wanted.kind === 'CONFIRM_REVIEW_GROUP';
  const action = EngineeringAction.parse(isConfirmation ? wanted : { ...wanted, confirmOverwrite: true });
  // The check comes before the action, so that a refused suggestion leaves the draft alone and
  // pressFirst can try the next way.
  const { valid, details } = checkAction(draft, action, 'de');
  // If the preview asks a question, a user would check before confirming.
  if (!valid || details.some((line) => line.endsWith('?'))) return false;
  runAction(draft, change, action, 'de');
  return true;
}

function acceptValue(draft: FullImport, { issues }: TaskGroup): boolean {
  return issues.flatMap(placesOf).some(({ sheet, row }) => {
    const page = describeRows(draft, { sheet, row, offset: 0, limit: 20, search: '' }, 'de');
    const [suggestion] = page.suggestions;
    if (suggestion === undefined) return false;
    correctImport(draft, change, 'de', {
      ...{ panel: 'ROWS', action: '', objectLabel: null, reason: null, deferred: [] },
      ...editCells(draft, [{ sheet, ...suggestion }]),
    });
    return true;
  });
}

function acceptPositions(
  draft: FullImport,
  { allowedEditor, resolutionState, objectRef }: TaskGroup,
): boolean {
  const survey = surveyOf(draft, 'de');
  // Tasks refer to objects by the survey's ids and the model by keys, so the key has to be
  // translated before the two are compared.
  const cable = survey.model.cables.find(({ key }) => survey.idOf(key) === objectRef.id);
  if (allowedEditor !== 'EVS_EDITOR' || resolutionState !== 'OPEN' || cable === undefined) return false;
  const { assignments } = suggestEvs(survey, cable, 'de');
  return (
    assignments.length > 0 && run(draft, { kind: 'ASSIGN_EVS_BULK', cableId: objectRef.id, assignments })
  );
}
