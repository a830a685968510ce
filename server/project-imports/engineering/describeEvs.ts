/*
 * Describes how cable tubes occupy the EVS units at the POP, once from the side of the units and
 * once from the side of the cables. Both views start from the survey's EVS uses, where each use
 * joins a workbook row to a cable, a tube and a slot. The unit view groups them by slot to show
 * free places and conflicts. The cable view takes the cables found by findCablesAtPop and adds a
 * row for each of their tubes, with the route that findRoutes gives for it.
 */
import type {
  EngineeringEvsSlot,
  EngineeringEvsUnit,
  EvsDistribution,
  EvsDistributionRow,
} from '../../../src/core/contracts/engineeringWorkspace.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { fibersAt } from '../fibersAt.ts';
import { needsConfirmation } from '../findings.ts';
import type { FullImport } from '../modelOf.ts';
import { readRows } from '../Reading.ts';
import type { EvsUse, Survey } from '../Survey.ts';

/**
 * Equals the number of slots below: three cassettes with positions A and B each.
 */
const POSITIONS_PER_EVS = 6;

const slots = ([1, 2, 3] as const).flatMap((cassetteNumber) =>
  (['A', 'B'] as const).map((positionCode) => ({ cassetteNumber, positionCode })),
);

export function describeEvsUnits({ model, evsUses, idOf }: Survey): EngineeringEvsUnit[] {
  // Joining turns undefined into an empty text, so uses without a unit share a key that begins
  // with a space and don't mix with those of a real unit.
  const keyOfSlot = (...parts: readonly unknown[]) => parts.join(' ');
  const claims = groupBy(evsUses, ({ unit, cassetteNumber, positionCode }) =>
    keyOfSlot(unit?.key, cassetteNumber, positionCode),
  );
  return model.evsUnits.map((unit) => {
    const own = slots.map(({ cassetteNumber, positionCode }): EngineeringEvsSlot => {
      // All uses that name this slot. One is normal; from two on, the slot is in conflict. The
      // label and tube shown are those of the first, while unavailableReason names them all.
      const claimants = claims.get(keyOfSlot(unit.key, cassetteNumber, positionCode)) ?? [];
      return {
        cassetteNumber,
        positionCode,
        ...fibersAt(cassetteNumber, positionCode),
        occupied: claimants.length > 0,
        occupiedByCableLabel: claimants[0]?.cable?.cableDesignation ?? '',
        occupiedByHkBd: claimants[0]?.hkBd ?? null,
        conflictCount: claimants.length,
        unavailableReason: claimants.length > 1 ? claimants.map(nameUse).join(', ') : '',
      };
    });
    return {
      id: idOf(unit.key),
      evsNumber: unit.number,
      panelNumber: unit.panelNumber ?? null,
      freeSlots: own.filter(({ occupied }) => !occupied).length,
      slots: own,
    };
  });
}

function nameUse({ cable, hkBd }: EvsUse): string {
  return `${cable?.cableDesignation ?? '—'} #${hkBd ?? '—'}`;
}

export type CableAtPop = Omit<EvsDistribution, 'rows'>;

/**
 * Finds the cables that begin at the POP. Includes cables without a known start if their tubes are spliced there.
 */
export function findCablesAtPop(survey: Survey, { source }: FullImport): ReadonlyMap<string, CableAtPop> {
  const { model, evsUses, idOf, labelOf } = survey;
  const usesByCable = groupBy(evsUses, ({ cable }) => cable?.key);
  // Read from the upload itself, so that the original EVS value still shows what the source said
  // after a row has been corrected. Rows that were added later aren't found here and contribute
  // nothing.
  const uploaded = new Map(readRows(source.sheets, 'EVSSpliceMap').map((row) => [row.number, row]));
  // Also true if the model has no POP at all; isPopDefined then depends on whether the cable's
  // start is known.
  const isPopKnown = model.pops.every(
    ({ recognitionStatus }) => recognitionStatus !== 'AUTO_CREATED_REVIEW_REQUIRED',
  );
  return new Map(
    model.cables.flatMap((cable) => {
      const uses = usesByCable.get(cable.key) ?? [];
      const isStartKnown = idOf(cable.endA.key) !== '';
      // A cable that starts at another known object is left out even if it has EVS uses. One with
      // an unknown start needs at least one use to be listed.
      if (cable.endA.kind !== 'POP' && (isStartKnown || uses.length === 0)) return [];
      const given = uses.flatMap(({ row }) => {
        const before = uploaded.get(row.number);
        return before?.text('EvsNumber') || before?.text('EvsId') || [];
      });
      // Reserves take no slot, so they don't count towards the units needed: 6 splices need one
      // unit, 7 need two. A cable without splices still shows 1.
      const splicedCount = uses.filter(({ isSpliced }) => isSpliced).length;
      const cableAtPop = {
        cableId: idOf(cable.key),
        cableDesignation: cable.cableDesignation,
        rezizCount: cable.rezizCount,
        tubeCount: cable.tubeCount,
        fromLabel: labelOf(cable.endA),
        toLabel: labelOf(cable.endB),
        originalEvsValue: [...new Set(given)].join(', ') || '—',
        neededEvsCount: Math.max(1, Math.ceil(splicedCount / POSITIONS_PER_EVS)),
        isPopDefined: isPopKnown && isStartKnown,
      };
      return [[cable.key, cableAtPop] as const];
    }),
  );
}

export function describeDistributions(survey: Survey, draft: FullImport): EvsDistribution[] {
  const usesByCable = groupBy(survey.evsUses, ({ cable }) => cable?.key);
  const routes = findRoutes(survey);
  return [...findCablesAtPop(survey, draft)].map(([key, cableAtPop]) => {
    const rows = describeTubes(survey, key, usesByCable.get(key) ?? [], routes);
    return { ...cableAtPop, rows };
  });
}

/** Describes every tube of the cable, including those that the source doesn't mention. */
function describeTubes(
  survey: Survey,
  cableKey: string,
  uses: readonly EvsUse[],
  routes: ReadonlyMap<string, string>,
): EvsDistributionRow[] {
  // If several rows name the same tube, the first one describes it.
  const usesByTube = groupBy(uses, ({ hkBd }) => hkBd);
  const tubes = survey.cableOf(cableKey)?.tubes ?? [];
  return tubes.map(({ number: hkBd }) => {
    const [use] = usesByTube.get(hkBd) ?? [];
    const issues = use ? survey.issuesAt(use.row) : [];
    // An error that only needs a confirmation isn't shown as a conflict.
    const mistake = issues.find((issue) => issue.severity === 'ERROR' && !needsConfirmation(issue));
    const isLocal = issues.some(({ code }) => code === 'EVS_LOCAL_CASSETTE_FIBERS');
    return {
      hkBd,
      // The EVS number of a reserve is only a reference, not a position.
      evsNumber: use?.isSpliced ? (use.unit?.number ?? null) : null,
      cassetteNumber: use?.cassetteNumber ?? null,
      positionCode: use?.positionCode ?? null,
      reserveStatus: use?.status ?? 'UNASSIGNED',
      downstreamRoute: routes.get(`${cableKey}#${hkBd}`) ?? '',
      reasonCode: isLocal ? 'LOCAL_CASSETTE_FIBERS' : '',
      conflictReason: mistake?.message ?? '',
    };
  });
}

/** Returns where the fibres of each tube end or, if that is unknown, where they are spliced next. */
function findRoutes({ model }: Survey): ReadonlyMap<string, string> {
  const next = model.muffePlans.flatMap(({ assignments }) =>
    assignments.map((splice) => ({ ...splice, label: splice.targetLabel ?? splice.houseDropDescription })),
  );
  const last = model.popPlans.flatMap(({ assignments }) =>
    assignments.map((splice) => ({ ...splice, label: splice.downstreamLabel })),
  );
  // Later entries replace earlier ones with the same key, so the order matters: the final
  // destination must follow the next splice. An entry without a label is skipped, which keeps a
  // known next splice from being overwritten by nothing.
  return new Map(
    [...next, ...last].flatMap(({ sourceCableKey, sourceTube, label }) =>
      label ? [[`${sourceCableKey}#${sourceTube}`, label] as const] : [],
    ),
  );
}
