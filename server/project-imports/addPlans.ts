/*
 * Turns the closure and POP plans of an import into splice plans of the project. Both kinds are
 * first translated from record keys and tube numbers into ids, in one common form, and then run
 * through the same steps: draft, cables, splices, reserves and, if requested, approval. The
 * network must already exist, since cables, tubes and EVS are looked up in the project by the ids
 * of their records. Closures come before POPs, and far closures before near ones, because a splice
 * is resolved through plans that are already approved.
 */
import type {
  ImportModel,
  ImportMuffePlan,
  ImportPopPlan,
  ImportReserve,
  TargetPlanStatus,
} from '../../src/core/contracts/importModel.ts';
import type { Change } from '../Change.ts';
import { addSplices } from '../changes/addSplices.ts';
import { createDraft, includeCable, reserveTubes } from '../changes/changeDraft.ts';
import { approveWorkspacePlan } from '../changes/changeWorkspacePlan.ts';
import { found } from '../Refusal.ts';
import type { PlanCableRecord, PlanOwner } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { IdOf } from './addNetwork.ts';
import { noteOfHouse } from './noteOf.ts';
import { refusingAt } from './RefusedRecord.ts';

/**
 * The common form of closure and POP plans, in which every reference is already an id of the
 * project.
 */
interface NewPlan {
  readonly owner: PlanOwner;
  readonly cables: readonly PlanCableRecord[];
  readonly places: Parameters<typeof addSplices>[3]['places'];
  readonly reserves: readonly {
    readonly tubeId: string;
    readonly note: string | null;
    readonly evsNumber: number | null;
  }[];
}

/** Creates the splice plans of an import, and approves them unless they are to remain drafts. */
export function addPlans(
  project: ProjectRecord,
  change: Change,
  model: ImportModel,
  idOf: IdOf,
  status: TargetPlanStatus,
): void {
  // Tubes are numbered from 1 but stored from index 0, so tube 1 is `tubeIds[0]`. An unknown cable
  // or a number outside its tubes yields undefined, which `found` has to catch.
  const tubeOf: TubeOf = (cableKey, number) => found(project.cables.get(idOf(cableKey))?.tubeIds[number - 1]);
  for (const plan of farthestFirst(model)) {
    const { lineage } = found(model.muffes.find(({ key }) => key === plan.muffeKey));
    refusingAt(lineage, () => addPlan(project, change, readMuffePlan(plan, idOf, tubeOf), status));
  }
  // POP plans come last, when the plans of all closures behind them have been handled.
  for (const plan of model.popPlans) {
    const { lineage } = found(model.pops.find(({ key }) => key === plan.popKey));
    refusingAt(lineage, () => addPlan(project, change, readPopPlan(project, plan, idOf, tubeOf), status));
  }
}

type TubeOf = (cableKey: string, number: number) => string;

/**
 * Sorts the plans by their distance from the POP, the farthest first: a splice finds the cabinet behind it through
 * the approved plans of the closures in between.
 */
function farthestFirst({ muffePlans, cables }: ImportModel): ImportMuffePlan[] {
  // Filled when a plan is left, whereas `visited` is filled when it is entered. The first gives
  // the order, the second ends the recursion if closures form a ring.
  const ordered = new Set<ImportMuffePlan>();
  const visited = new Set<ImportMuffePlan>();
  const visit = (plan: ImportMuffePlan) => {
    if (visited.has(plan)) return;
    visited.add(plan);
    const leaving = plan.cables.filter(({ role }) => role === 'OUTGOING').map(({ cableKey }) => cableKey);
    // Takes both ends, so the direction in which a cable was recorded doesn't matter. The closure
    // itself is among them too, but it has already been visited.
    const ends = cables.filter(({ key }) => leaving.includes(key)).flatMap(({ endA, endB }) => [endA, endB]);
    for (const next of muffePlans) if (ends.some(({ key }) => key === next.muffeKey)) visit(next);
    // Added only after everything behind it. If M1 feeds M2 and M2 feeds M3, visiting M1 first
    // yields M3, M2, M1, and so does any other starting point.
    ordered.add(plan);
  };
  muffePlans.forEach(visit);
  return [...ordered];
}

function readMuffePlan(plan: ImportMuffePlan, idOf: IdOf, tubeOf: TubeOf): NewPlan {
  // Assignments without a target cable or tube yield no splice. Those that lead to a house are
  // picked up again below as reserves.
  const splices = plan.assignments.flatMap(
    ({ sourceCableKey, sourceTube, targetCableKey, targetTube, houseDropDescription, note }) =>
      targetCableKey === null || targetTube === null
        ? []
        : [
            {
              sourceTubeId: tubeOf(sourceCableKey, sourceTube),
              targetTubeId: tubeOf(targetCableKey, targetTube),
              note: noteOfHouse(houseDropDescription, note),
            },
          ],
  );
  // A plan only splices tubes onto tubes. Therefore a tube that leads to a house is kept in reserve for it.
  const houses = plan.assignments.filter(({ targetKind }) => targetKind === 'HOUSE_DROP');
  return {
    owner: { ownerKind: 'Muffe', ownerId: idOf(plan.muffeKey) },
    cables: plan.cables.map(({ cableKey, role }) => ({ cableId: idOf(cableKey), role })),
    places: splices,
    reserves: [
      ...houses.map(({ sourceCableKey, sourceTube, houseDropDescription, note }) => ({
        tubeId: tubeOf(sourceCableKey, sourceTube),
        note: noteOfHouse(houseDropDescription, note),
        evsNumber: null,
      })),
      ...readReserves(plan.reserves, tubeOf),
    ],
  };
}

function readPopPlan({ evs }: ProjectRecord, plan: ImportPopPlan, idOf: IdOf, tubeOf: TubeOf): NewPlan {
  return {
    owner: { ownerKind: 'Pop', ownerId: idOf(plan.popKey) },
    cables: plan.cables.map(({ cableKey }) => ({ cableId: idOf(cableKey), role: null })),
    places: plan.assignments.map((splice) => {
      // The plan names a cassette by number and a position by code, for example 2 and B, while a
      // splice needs the ids of both. They are taken from the EVS that was created earlier.
      const { id: evsId, cassettes } = found(evs.get(idOf(splice.evsKey)));
      const cassette = found(cassettes.find(({ number }) => number === splice.cassetteNumber));
      const position = found(cassette.positions.find(({ code }) => code === splice.positionCode));
      // The default turns a page number that is undefined into null, for sources without pages.
      const { pageNumber = null, sourceKey } = splice.lineage;
      return {
        sourceTubeId: tubeOf(splice.sourceCableKey, splice.sourceTube),
        ...{ evsId, cassetteId: cassette.id, positionId: position.id, note: splice.note },
        source: { documentId: null, page: pageNumber, reference: sourceKey, revisionId: null },
      };
    }),
    reserves: readReserves(plan.reserves, tubeOf),
  };
}

function readReserves(reserves: readonly ImportReserve[], tubeOf: TubeOf): NewPlan['reserves'] {
  return reserves.map(({ cableKey, tube, note, referenceEvsNumber }) => ({
    tubeId: tubeOf(cableKey, tube),
    ...{ note, evsNumber: referenceEvsNumber },
  }));
}

function addPlan(
  project: ProjectRecord,
  change: Change,
  { owner, cables, places, reserves }: NewPlan,
  status: TargetPlanStatus,
): void {
  // A place without cables needs no plan.
  if (cables.length === 0) return;
  // Each step below reads `draft.version` again instead of keeping a copy, so that it still
  // matches if the step before has raised it.
  const draft = createDraft(project, change, owner, null);
  for (const { cableId, role } of cables) {
    // The cables of a POP have the role null. For them the property is left out altogether.
    includeCable(project, draft, change, cableId, { version: draft.version, ...(role && { role }) });
  }
  if (places.length > 0) {
    addSplices(project, draft, change, { version: draft.version, deriveDependencies: true, places });
  }
  if (reserves.length > 0) {
    const tubeIds = reserves.map(({ tubeId }) => tubeId);
    // This call takes a single note for all tubes, so the individual notes and EVS numbers are
    // written afterwards.
    reserveTubes(project, draft, change, { version: draft.version, tubeIds, note: null });
    // Matches by index. This relies on `draft.reserves` holding one entry for each tube, in the
    // order of `tubeIds` and with nothing before them.
    for (const [index, { note, evsNumber }] of reserves.entries()) {
      const reserve = found(draft.reserves[index]);
      reserve.note = note;
      reserve.evsNumber = evsNumber;
    }
  }
  // With any other status the plan stays a draft.
  if (status === 'APPROVED') {
    approveWorkspacePlan(project, change, owner, { planId: draft.id, version: draft.version });
  }
}
