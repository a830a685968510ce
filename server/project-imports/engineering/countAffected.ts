/*
 * Measures the impact of an action by comparing the network before and after it. Each list
 * function reduces a survey to parts with a key, their source rows and the values that matter. One
 * shared counter then finds the parts whose values differ or whose rows were edited. The five
 * counts overlap: a resolved POP assignment is listed both as an EVS assignment and as a POP
 * splice.
 */
import type { ActionImpact } from '../../../src/core/contracts/engineeringReview.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import type { Survey } from '../Survey.ts';

type Counts = Pick<
  ActionImpact,
  | 'affectedCables'
  | 'affectedEvsAssignments'
  | 'affectedPopSplices'
  | 'affectedMuffeSplices'
  | 'affectedReserves'
>;

/** A part of the network that an action can change. */
interface Part {
  readonly key: string;
  /** The rows that describe the part: "Cables!5". */
  readonly rows: readonly string[];
  /**
   * Compared as JSON text, so a property left out here affects the count only through an edit of
   * the part's row.
   */
  readonly meaning: readonly unknown[];
}

/** Counts the parts of the network that the edits change, or whose rows were edited. */
export function countAffected(before: Survey, after: Survey, { cells, addedRows }: WorkbookEdits): Counts {
  // The spelling has to match the entries in the rows of a part, since the two are compared as
  // strings.
  const editedRows = new Set([...cells, ...addedRows].map(({ sheet, row }) => `${sheet}!${row}`));
  const count = (listParts: (survey: Survey) => readonly Part[]) => {
    const describe = (survey: Survey) =>
      new Map(listParts(survey).map((part) => [part.key, JSON.stringify(part.meaning)]));
    const [old, own] = [describe(before), describe(after)];
    const edited = [...listParts(before), ...listParts(after)].filter(({ rows }) =>
      rows.some((row) => editedRows.has(row)),
    );
    // A part that exists on one side only yields undefined on the other, and so counts as changed.
    // If A stays the same, B disappears and C is new, B and C are counted, and A joins them if its
    // row was edited.
    const changed = [...old.keys(), ...own.keys()].filter((key) => old.get(key) !== own.get(key));
    // The set counts a part once, although its key can come from both surveys and from both lists.
    return new Set([...changed, ...edited.map(({ key }) => key)]).size;
  };
  return {
    affectedCables: count(listCables),
    affectedEvsAssignments: count(listEvsAssignments),
    affectedPopSplices: count(listPopSplices),
    affectedMuffeSplices: count(listMuffeSplices),
    affectedReserves: count(listReserves),
  };
}

/**
 * A cable also depends on its connection's row. Without a connection the entry ends in
 * "undefined", which matches no edited row.
 */
function listCables(survey: Survey): Part[] {
  return survey.model.cables.map(({ key, lineage, endA, endB, rezizCount }) => ({
    key,
    rows: [lineage.sourceKey, `Connections!${survey.connectionOf(key)?.number}`],
    meaning: [endA, endB, rezizCount],
  }));
}

function listEvsAssignments({ model: { popPlans } }: Survey): Part[] {
  return popPlans.flatMap(({ assignments }) =>
    assignments.map(({ key, lineage, evsKey, cassetteNumber, positionCode, sourceCableKey, sourceTube }) => ({
      ...{ key, rows: [lineage.sourceKey] },
      meaning: [evsKey, cassetteNumber, positionCode, sourceCableKey, sourceTube],
    })),
  );
}

/**
 * Unlike the EVS list, this one includes unresolved assignments and ignores the cassette and
 * position.
 */
function listPopSplices({ model: { popPlans } }: Survey): Part[] {
  return popPlans.flatMap(({ popKey, assignments, unresolvedAssignments }) =>
    [...assignments, ...unresolvedAssignments].map(({ key, lineage, sourceCableKey, sourceTube }) => ({
      ...{ key, rows: [lineage.sourceKey] },
      meaning: [popKey, sourceCableKey, sourceTube],
    })),
  );
}

function listMuffeSplices({ model: { muffePlans } }: Survey): Part[] {
  return muffePlans.flatMap(({ muffeKey, assignments }) =>
    assignments.map(({ key, lineage, sourceCableKey, sourceTube, targetCableKey, targetTube }) => ({
      ...{ key, rows: [lineage.sourceKey] },
      meaning: [muffeKey, sourceCableKey, sourceTube, targetCableKey, targetTube],
    })),
  );
}

function listReserves({ model: { muffePlans, popPlans } }: Survey): Part[] {
  return [...muffePlans, ...popPlans].flatMap(({ reserves }) =>
    reserves.map(({ key, lineage, cableKey, tube }) => ({
      ...{ key, rows: [lineage.sourceKey] },
      meaning: [cableKey, tube],
    })),
  );
}
