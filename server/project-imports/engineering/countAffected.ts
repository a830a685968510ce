import type { ActionImpact } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportModel, Lineage } from '../../../src/core/contracts/importModel.ts';
import type { WorkbookEdits } from '../workbook/WorkbookChange.ts';

type Counts = Pick<
  ActionImpact,
  | 'affectedCables'
  | 'affectedEvsAssignments'
  | 'affectedPopSplices'
  | 'affectedMuffeSplices'
  | 'affectedReserves'
>;

/** Something that an action can change, with what it means in the network. */
interface Part {
  readonly key: string;
  readonly lineage: Lineage;
  readonly meaning: readonly unknown[];
}

/** How much of a network becomes another, or was in the rows that were edited. */
export function countAffected(
  before: ImportModel,
  after: ImportModel,
  { cells, addedRows }: WorkbookEdits,
): Counts {
  const editedRows = new Set([...cells, ...addedRows].map(({ sheet, row }) => `${sheet}!${row}`));
  const count = (listParts: (model: ImportModel) => readonly Part[]) => {
    const describe = (model: ImportModel) =>
      new Map(listParts(model).map((part) => [part.key, JSON.stringify(part.meaning)]));
    const [old, own] = [describe(before), describe(after)];
    const edited = [...listParts(before), ...listParts(after)].filter(({ lineage }) =>
      editedRows.has(lineage.sourceKey),
    );
    const changed = [...old.keys(), ...own.keys()].filter((key) => old.get(key) !== own.get(key));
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

function listCables({ cables }: ImportModel): Part[] {
  return cables.map(({ key, lineage, endA, endB, rezizCount }) => ({
    ...{ key, lineage },
    meaning: [endA, endB, rezizCount],
  }));
}

function listEvsAssignments({ popPlans }: ImportModel): Part[] {
  return popPlans.flatMap(({ assignments }) =>
    assignments.map(({ key, lineage, evsKey, cassetteNumber, positionCode, sourceCableKey, sourceTube }) => ({
      ...{ key, lineage },
      meaning: [evsKey, cassetteNumber, positionCode, sourceCableKey, sourceTube],
    })),
  );
}

function listPopSplices({ popPlans }: ImportModel): Part[] {
  return popPlans.flatMap(({ popKey, assignments, unresolvedAssignments }) =>
    [...assignments, ...unresolvedAssignments].map(({ key, lineage, sourceCableKey, sourceTube }) => ({
      ...{ key, lineage },
      meaning: [popKey, sourceCableKey, sourceTube],
    })),
  );
}

function listMuffeSplices({ muffePlans }: ImportModel): Part[] {
  return muffePlans.flatMap(({ muffeKey, assignments }) =>
    assignments.map(({ key, lineage, sourceCableKey, sourceTube, targetCableKey, targetTube }) => ({
      ...{ key, lineage },
      meaning: [muffeKey, sourceCableKey, sourceTube, targetCableKey, targetTube],
    })),
  );
}

function listReserves({ muffePlans, popPlans }: ImportModel): Part[] {
  return [...muffePlans, ...popPlans].flatMap(({ reserves }) =>
    reserves.map(({ key, lineage, cableKey, tube }) => ({
      ...{ key, lineage },
      meaning: [cableKey, tube],
    })),
  );
}
