/*
 * Decides how the panels treat a finding, and reads what an issue carries in its details. `ruleOf`
 * leads from the issue's code to a category, a task, an editor and the decisions on offer: through
 * a fixed entry, a choice by the issue's details, or the table of editable cells. The other
 * functions turn an issue into an id, its rows, a column letter or checked details. The ids link
 * findings to the deferrals stored in an import's changes, so they have to come out the same
 * whenever the model is built again.
 */
import { z } from 'zod';
import type { ActionKind } from '../../src/core/contracts/engineeringActions.ts';
import type { AllowedEditor } from '../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../src/core/contracts/importModel.ts';
import type { DecisionKind } from '../../src/core/contracts/importWorkbook.ts';
import type { ImportChange } from '../records/projectImports.ts';
import { type ColumnOf, type SheetName, sheetColumns, sheetNames } from '../records/sheets.ts';
import type { RowPlace } from '../records/workbookChanges.ts';
import type { IssueCode } from './writeIssue.ts';

export type ConflictCategory =
  | 'EVS_ALLOCATION_CONFLICT'
  | 'SPLICE_REVIEW_CONFLICT'
  | 'EVS_SLOT_DUPLICATE'
  | 'UNASSIGNED_RESERVE_REVIEW'
  | 'HOUSE_DROP_REVIEW'
  | 'MULTI_POP_BLOCKED'
  | 'POP_MISMATCH'
  | 'TOPOLOGY_INCOMPLETE';

/** The types of tasks. The client knows some of their names. */
export type TaskType =
  | 'MULTIPLE_POPS'
  | 'POP_UNDEFINED'
  | 'CABLE_ENDPOINT_MISSING'
  | 'CABLE_INCOMPATIBLE'
  | 'CABLE_ATTRIBUTE'
  | 'CABLE_REVIEW'
  | 'CABLE_HK_BD_CAPACITY_EXCEEDED'
  | 'ADDRESS_MISSING'
  | 'HEADER_DETAIL_MISMATCH'
  | 'RECORD_MISNAMED'
  | 'MUFFE_SPLICE_REVIEW'
  | 'MUFFE_TRANSIT_REVIEW'
  | 'MUFFE_UNALLOCATED_TUBES'
  | 'MUFFE_HOUSE_DROPS'
  | 'EVS_UNASSIGNED'
  | 'EVS_CONFLICT'
  | 'EVS_VALUE_MISMATCH'
  | 'EVS_REVIEW'
  | 'EVS_LOCAL_FIBERS'
  | 'POP_UNALLOCATED_TUBES'
  | 'RESERVE_REVIEW'
  | 'CONDUIT_INFO'
  | 'GENERIC';

/** How the panels treat a finding. Their lists of issues, conflicts and tasks show the same findings. */
export interface FindingRule {
  readonly category: ConflictCategory;
  readonly task: TaskType;
  readonly editor: AllowedEditor;
  readonly decisions: readonly DecisionKind[];
  /** Actions that the task offers directly, besides deferring it. */
  readonly actions: readonly ActionKind[];
}

/**
 * A function where the rule depends on the issue, or on a constant that is only set further down.
 */
type Rule = FindingRule | ((issue: ImportIssue) => FindingRule);

/**
 * These lists have to be set before `rules`, whose entries read them while the module loads.
 */
const edit = ['EDIT_VALUES', 'DEFER_REVIEW'] as const;
const confirm = ['CONFIRM_EXISTING', ...edit] as const;
const placeAtPop = ['SET_RESERVE_NO_POP', 'ASSIGN_POP_SPLICE', ...edit] as const;
const confirmAtPop = ['CONFIRM_EXISTING', ...placeAtPop] as const;

/**
 * The type demands an entry for each `IssueCode`, so a new code doesn't compile until it has a
 * rule. Calls of `rule` run at once, which works because function declarations are hoisted.
 * Constants from below, such as `popRule`, may only be read inside a function.
 */
const rules: Readonly<Record<IssueCode, Rule>> = {
  MULTIPLE_POP_NOT_SUPPORTED: rule('MULTI_POP_BLOCKED', 'MULTIPLE_POPS', 'INFO_ONLY', edit),
  SOURCE_POP_REVIEW_REQUIRED: rule('POP_MISMATCH', 'POP_UNDEFINED', 'POP_EDITOR', confirm, [
    'CONFIRM_REVIEW_GROUP',
  ]),
  POP_REVIEW_RECONFIRM_REQUIRED: rule('POP_MISMATCH', 'POP_UNDEFINED', 'POP_EDITOR', ['DEFER_REVIEW']),
  POP_REFERENCE_NOT_FOUND: rule('POP_MISMATCH', 'POP_UNDEFINED', 'POP_EDITOR', edit),

  // A cable without a connection has no cell that could be edited.
  INVALID_CABLE_ENDPOINTS: ({ lineage }) =>
    lineage?.sheet === 'Connections' ? endpointRule : { ...endpointRule, decisions: ['DEFER_REVIEW'] },
  INVALID_CONNECTION_ORIENTATION: rule('TOPOLOGY_INCOMPLETE', 'CABLE_INCOMPATIBLE', 'CABLE_EDITOR', edit),
  REVERSED_CONNECTION_ORIENTATION: rule('TOPOLOGY_INCOMPLETE', 'CABLE_INCOMPATIBLE', 'CABLE_EDITOR', edit),
  KVZ_LOOP_BROKEN_CONTINUITY: rule('TOPOLOGY_INCOMPLETE', 'CABLE_INCOMPATIBLE', 'CABLE_EDITOR', edit),
  KVZ_LOOP_CYCLE_DETECTED: rule('TOPOLOGY_INCOMPLETE', 'CABLE_INCOMPATIBLE', 'CABLE_EDITOR', edit),
  // The cable editor resolves this, since it keeps only one connection of the cable.
  AMBIGUOUS_CABLE_CONNECTION: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'CABLE_EDITOR', edit),
  SOURCE_CONNECTION_REVIEW_REQUIRED: rule('TOPOLOGY_INCOMPLETE', 'CABLE_REVIEW', 'CABLE_EDITOR', confirm, [
    'CONFIRM_REVIEW_GROUP',
  ]),
  CONDUIT_NO_MICRODUCT_COLOR: rule('TOPOLOGY_INCOMPLETE', 'CONDUIT_INFO', 'INFO_ONLY', edit),

  // The details tell what the row is used for. Transit and ordinary splices get separate tasks,
  // but share the editor and the decisions.
  SOURCE_SPLICE_REVIEW_REQUIRED: (issue) => {
    const isTransit = issue.details?.use === 'TRANSIT';
    const task = isTransit ? 'MUFFE_TRANSIT_REVIEW' : 'MUFFE_SPLICE_REVIEW';
    const decisions = ['CONFIRM_EXISTING', 'SET_RESERVE_NO_POP', ...edit] as const;
    // Reserves leave the tasks of the closure for the one that collects all reserves, so the task
    // chosen above doesn't apply to them.
    if (issue.details?.use === 'RESERVE') return reserveReview(decisions);
    return rule('SPLICE_REVIEW_CONFLICT', task, 'MUFFE_SPLICE_EDITOR', decisions, ['CONFIRM_REVIEW_GROUP']);
  },
  HOUSE_DROP_NO_OUTGOING_CABLE: rule('HOUSE_DROP_REVIEW', 'MUFFE_HOUSE_DROPS', 'INFO_ONLY', edit, [
    'EXCLUDE_HOUSE_DROPS',
  ]),
  // No row mentions these tubes, so there is no cell to edit and neither branch offers
  // `EDIT_VALUES`. The scope in the details tells where they are loose. At the POP, they can also
  // be given a splice; at a closure, the decisions are just reserve or deferral.
  UNALLOCATED_TUBE: (issue) =>
    looseTubesOf(issue)?.scope === 'POP'
      ? rule(
          'EVS_ALLOCATION_CONFLICT',
          'POP_UNALLOCATED_TUBES',
          'EVS_EDITOR',
          ['SET_RESERVE_NO_POP', 'ASSIGN_POP_SPLICE', 'DEFER_REVIEW'],
          ['CONFIRM_REVIEW_GROUP'],
        )
      : rule(
          'UNASSIGNED_RESERVE_REVIEW',
          'MUFFE_UNALLOCATED_TUBES',
          'MUFFE_SPLICE_EDITOR',
          ['SET_RESERVE_NO_POP', 'DEFER_REVIEW'],
          ['ALLOCATE_MUFFE_TUBES'],
        ),

  // A reserve joins the common task for reserves, but keeps the decisions that an active tube has
  // here.
  SOURCE_EVS_REVIEW_REQUIRED: (issue) =>
    issue.details?.use === 'RESERVE'
      ? reserveReview(confirmAtPop)
      : rule('EVS_ALLOCATION_CONFLICT', 'EVS_REVIEW', 'EVS_EDITOR', confirmAtPop, ['CONFIRM_REVIEW_GROUP']),
  SOURCE_UNASSIGNED_TUBE: () => reserveReview(confirmAtPop),
  ACTIVE_SPLICE_MISSING_POP_EVS: rule('EVS_ALLOCATION_CONFLICT', 'EVS_UNASSIGNED', 'EVS_EDITOR', placeAtPop),
  DUPLICATE_EVS_POSITION: rule('EVS_SLOT_DUPLICATE', 'EVS_CONFLICT', 'EVS_EDITOR', placeAtPop),
  AMBIGUOUS_EVS_VALUE: rule('EVS_ALLOCATION_CONFLICT', 'EVS_VALUE_MISMATCH', 'EVS_EDITOR', placeAtPop),
  EVS_LOCAL_CASSETTE_FIBERS: rule('EVS_ALLOCATION_CONFLICT', 'EVS_LOCAL_FIBERS', 'EVS_EDITOR', edit, [
    'NORMALIZE_EVS_LOCAL_FIBERS',
  ]),
  // In `EVSSpliceMap`, a tube number out of range is treated as a question of the cable's capacity
  // or numbering, and no editor opens. In `SpliceMap`, the cell decides: `OutgoingBd` leads to the
  // splice editor.
  EVS_HK_BD_OUT_OF_RANGE: (issue) =>
    issue.lineage?.sheet === 'EVSSpliceMap'
      ? rule('EVS_ALLOCATION_CONFLICT', 'CABLE_HK_BD_CAPACITY_EXCEEDED', 'INFO_ONLY', edit, [
          'FIX_CABLE_CAPACITY_OR_RENUMBER',
        ])
      : ruleOfCell(issue),

  // A POP without an address joins the task about the undefined POP, while other objects get a
  // task of their own for it.
  ADDRESS_MISSING: (issue) => (issue.lineage?.sheet === 'PoP' ? popRule : addressRule),
  HEADER_DETAIL_MISMATCH: rule('TOPOLOGY_INCOMPLETE', 'HEADER_DETAIL_MISMATCH', 'CABLE_EDITOR', edit, [
    'CONFIRM_REVIEW_GROUP',
  ]),

  // Without a separate task, a finding is resolved in the editor that can change its cell.
  VALUE_MISSING: ruleOfCell,
  VALUE_REPEATED: ruleOfCell,
  VALUE_TOO_LONG: ruleOfCell,
  VALUE_UNKNOWN: ruleOfCell,
  NUMBER_UNREADABLE: ruleOfCell,
  NUMBER_AMBIGUOUS: ruleOfCell,
  NUMBER_SHARED: ruleOfCell,
  DATE_FOR_NAME: ruleOfCells,
  DITTO_MARK: ruleOfCells,
  ERROR_VALUE: ruleOfCell,
  // Wrapped in a function because `cellRule` is set further down: reading it here directly would
  // throw while the module loads.
  ERROR_ROWS: () => cellRule,
  ROWS_STRUCK: () => cellRule,
  PROJECT_REPEATED: ruleOfCell,
  REFERENCE_NOT_FOUND: ruleOfCell,
  REZIZ_COUNT_UNREADABLE: ruleOfCell,
  UNKNOWN_CABLE_COLOR: ruleOfCell,
  UNKNOWN_MICRODUCT_COLOR: ruleOfCell,
  MICRODUCT_MISMATCH: ruleOfCell,
  CABLE_IDENTIFIER_TOO_LONG: ruleOfCell,
  CONNECTION_TYPE_MISMATCH: ruleOfCell,
  KVZ_WITHOUT_CABLE: ruleOfCell,
  UNKNOWN_SPLICE_STATUS: ruleOfCell,
  CABLE_NOT_AT_PLACE: ruleOfCell,
  TUBE_USED_TWICE: ruleOfCell,
  SPLICE_LEADS_NOWHERE: ruleOfCell,
  SPLICE_KVZ_MISMATCH: ruleOfCell,
  TRANSIT_MUFFE_DETECTED: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', edit),
  FORMULAS_WITHOUT_RESULT: ruleOfCell,
  SHEET_MISSING: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', ['DEFER_REVIEW']),
  COLUMNS_UNKNOWN: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', ['DEFER_REVIEW']),
  COLUMNS_UNREAD: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', ['DEFER_REVIEW']),
  SHEET_LEFT_OUT: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', ['DEFER_REVIEW']),
  SHEETS_UNREAD: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', ['DEFER_REVIEW']),
  COMMENTS_UNREAD: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', ['DEFER_REVIEW']),
  COLUMN_MISSING: ruleOfCell,
  COLUMN_REPEATED: ruleOfCell,
  RECORD_REFUSED: rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', ['DEFER_REVIEW']),
};

/**
 * Returns the rule for an issue, and calls it first if it depends on the issue. A code without an
 * entry falls back to the rule of its cell.
 */
export function ruleOf(issue: ImportIssue): FindingRule {
  const found = rules[issue.code as IssueCode] ?? ruleOfCell;
  return typeof found === 'function' ? found(issue) : found;
}

function rule(
  category: ConflictCategory,
  task: TaskType,
  editor: AllowedEditor,
  decisions: readonly DecisionKind[],
  actions: readonly ActionKind[] = [],
): FindingRule {
  return { category, task, editor, decisions, actions };
}

/**
 * Used for reserves among the splices, reserves at the POP and unassigned tubes, which differ only
 * in their decisions. The common task and action let the user confirm them together.
 */
function reserveReview(decisions: readonly DecisionKind[]): FindingRule {
  const actions = ['CONFIRM_RESERVES_BULK'] as const;
  return rule('UNASSIGNED_RESERVE_REVIEW', 'RESERVE_REVIEW', 'RESERVE_EDITOR', decisions, actions);
}

const popRule = rule('POP_MISMATCH', 'POP_UNDEFINED', 'POP_EDITOR', edit);
const objectRule = rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'OBJECT_EDITOR', edit);
const addressRule = rule('TOPOLOGY_INCOMPLETE', 'ADDRESS_MISSING', 'OBJECT_EDITOR', edit);
const attributeRule = rule('TOPOLOGY_INCOMPLETE', 'CABLE_ATTRIBUTE', 'CABLE_EDITOR', edit);
const endpointRule = rule('TOPOLOGY_INCOMPLETE', 'CABLE_ENDPOINT_MISSING', 'CABLE_EDITOR', edit);
const spliceRule = rule('SPLICE_REVIEW_CONFLICT', 'GENERIC', 'MUFFE_SPLICE_EDITOR', edit);
const evsRule = rule('EVS_ALLOCATION_CONFLICT', 'EVS_VALUE_MISMATCH', 'EVS_EDITOR', edit);
/** For cells that can only be changed in the table of rows. */
const cellRule = rule('TOPOLOGY_INCOMPLETE', 'GENERIC', 'INFO_ONLY', edit);

/** Rules for the cells that an editor can change. */
const cellRules: { readonly [Sheet in SheetName]?: { readonly [Column in ColumnOf<Sheet>]?: FindingRule } } =
  {
    PoP: { PopNumber: popRule, PhysicalType: popRule, Address: popRule, City: popRule, Note: popRule },
    Schacht: { Number: objectRule, Address: objectRule, City: objectRule, Note: objectRule },
    KVz: {
      Number: objectRule,
      Address: objectRule,
      City: objectRule,
      HousingType: objectRule,
      Note: objectRule,
    },
    Muffe: { Designation: objectRule, MuffeType: objectRule, Note: objectRule },
    Cables: {
      Designation: objectRule,
      CableType: objectRule,
      CableColor: attributeRule,
      MicroductCount: attributeRule,
      MicroductDiameterMm: attributeRule,
      MicroductColor: attributeRule,
      DesignLengthMeters: attributeRule,
      Note: attributeRule,
    },
    Connections: {
      FromType: endpointRule,
      FromId: endpointRule,
      ToType: endpointRule,
      ToId: endpointRule,
      ConnectionType: attributeRule,
    },
    SpliceMap: {
      IncomingCableId: spliceRule,
      IncomingHkBd: spliceRule,
      OutgoingCableId: spliceRule,
      OutgoingBd: spliceRule,
      SpliceType: spliceRule,
    },
    EVSSpliceMap: {
      EvsId: evsRule,
      EvsNumber: evsRule,
      CassetteNumber: evsRule,
      PositionCode: evsRule,
      FiberRange: evsRule,
      ReserveStatus: evsRule,
    },
  };

/**
 * Looks up the sheet and then the column, and settles for `cellRule` if either isn't listed.
 * `MicroductColor` in `Cables` yields `attributeRule`, while `SchachtId` in `Muffe` isn't in the
 * table and yields `cellRule`.
 */
function ruleOfCell({ lineage, details }: ImportIssue): FindingRule {
  const [, columns = {}] = Object.entries(cellRules).find(([sheet]) => sheet === lineage?.sheet) ?? [];
  return new Map<unknown, FindingRule>(Object.entries(columns)).get(details?.field) ?? cellRule;
}

/** An editor opens only one object, so findings about several rows are left to the table of rows. */
function ruleOfCells(issue: ImportIssue): FindingRule {
  return placesOf(issue).length > 1 ? cellRule : ruleOfCell(issue);
}

/** Returns the id of a finding. It is the same in every panel, and stays the same until the finding is resolved. */
export function findingId({ code, objectKey = '', lineage, details }: ImportIssue): string {
  // With a cause, the id names no row, as in `REFERENCE_NOT_FOUND Muffe schacht:S-9 SchachtId`.
  // Otherwise, it takes the key of the source, as in `UNKNOWN_MICRODUCT_COLOR Cables!5
  // MicroductColor`, or else that of the object. Deferrals are stored with these strings, so
  // another format would detach them from their findings.
  const place = details?.cause ? `${lineage?.sheet} ${details.cause}` : (lineage?.sourceKey ?? objectKey);
  return [code, place, details?.field ?? ''].join(' ');
}

/** Returns the reasons for deferred findings by their ids. Deferred findings still block the import. */
export function findDeferrals(changes: readonly ImportChange[]): ReadonlyMap<string, string> {
  // The newest change comes last and overwrites earlier entries, so the latest reason counts if a
  // finding is deferred twice. A missing reason becomes an empty string: callers have to compare
  // with `undefined` to learn whether a finding is deferred.
  return new Map(
    changes.flatMap((change) =>
      change.kind === 'WORKBOOK' ? change.deferred.map((id) => [id, change.reason ?? ''] as const) : [],
    ),
  );
}

/** Returns all rows that an issue is about. Empty for tubes that no row mentions. */
export function placesOf({ lineage, details }: ImportIssue): RowPlace[] {
  const sheet = sheetNames.find((name) => name === lineage?.sheet);
  if (sheet === undefined) return [];
  // A list of rows in the details replaces the row of the lineage, so it has to include that row
  // if it is to count.
  const rows: readonly unknown[] = Array.isArray(details?.rows) ? details.rows : [lineage?.rowNumber];
  // The details are untyped, so whatever isn't a number is dropped. An issue about a whole sheet,
  // without a row number, yields no places.
  return rows.flatMap((row) => (typeof row === 'number' ? { sheet, row } : []));
}

/** Returns the letter of the column that an issue is about. */
export function letterIn({ lineage, details }: ImportIssue): string | undefined {
  const sheet = sheetNames.find((name) => name === lineage?.sheet);
  const columns: readonly unknown[] = sheet ? sheetColumns[sheet] : [];
  const index = columns.indexOf(details?.field);
  // 65 is the code of "A". `MicroductColor` has the index 8 in `Cables`, so 65 + 8 = 73 gives "I".
  // This works for up to 26 columns, since "Z" is the last single letter. An unknown sheet or a
  // missing field gives the index -1.
  return index === -1 ? undefined : String.fromCharCode(65 + index);
}

/** Whether nothing is wrong, and the user only has to confirm the row. */
export function needsConfirmation({ details }: ImportIssue): boolean {
  return details?.field === 'ReviewStatus';
}

/**
 * Code that raises `UNALLOCATED_TUBE` has to fill in all three details, since `looseTubesOf`
 * throws otherwise.
 */
const LooseTubes = z.object({
  scope: z.enum(['MUFFE', 'POP']),
  tubes: z.array(z.int()),
  cableKey: z.string(),
});
export type LooseTubes = Readonly<z.infer<typeof LooseTubes>>;

/** Returns the tubes of a cable that no row mentions, if the issue is about such tubes. */
export function looseTubesOf({ code, details }: ImportIssue): LooseTubes | undefined {
  // The code is checked first because other issues carry different details, which the schema would
  // refuse with an exception.
  return code === 'UNALLOCATED_TUBE' ? LooseTubes.parse(details) : undefined;
}

/**
 * The numbers of the header are optional, as the cabinet's row may lack them. Those of the details
 * are derived from the splices and have to be there.
 */
const HeaderMismatch = z.object({
  headerFibers: z.int().optional(),
  headerBundles: z.int().optional(),
  detailFibers: z.int(),
  detailBundles: z.int(),
  /** The tubes that the splices deliver: "1–3". */
  tubes: z.string(),
});
export type HeaderMismatch = Readonly<z.infer<typeof HeaderMismatch>>;

/** Returns the numbers in a cabinet's row, and those that its splices yield. */
export function headerMismatchOf({ code, details }: ImportIssue): HeaderMismatch | undefined {
  return code === 'HEADER_DETAIL_MISMATCH' ? HeaderMismatch.parse(details) : undefined;
}
