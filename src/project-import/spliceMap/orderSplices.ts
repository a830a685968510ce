import type {
  PreviewMuffeAssignment,
  PreviewMuffePlan,
  PreviewPopAssignment,
  PreviewPopPlan,
  PreviewReserve,
} from '../../core/contracts/importPreview.ts';
import { compareNumbers, naturalCompare } from '../../core/display/naturalCompare.ts';

/** Returns the splices and reserves of a closure, ordered by cable and tube. */
export function orderMuffePlan({ assignments, reserves }: PreviewMuffePlan) {
  const ordered = assignments.toSorted(
    (a, b) => compareSources(a, b) || compareNumbers(a.targetTube, b.targetTube) || compareKeys(a, b),
  );
  return {
    houseDrops: ordered.filter(({ targetKind }) => targetKind === 'HOUSE_DROP'),
    splices: ordered.filter(({ targetKind }) => targetKind === 'TUBE'),
    reserves: reserves.toSorted((a, b) => compareReserves(a, b) || compareKeys(a, b)),
  };
}

export function orderPopPlan(plan: PreviewPopPlan) {
  const reserves = plan.reserves.toSorted(compareReserves);
  const assignments = plan.assignments.toSorted(
    (a, b) =>
      compareSources(a, b) ||
      a.evsNumber - b.evsNumber ||
      a.cassetteNumber - b.cassetteNumber ||
      a.positionCode.localeCompare(b.positionCode),
  );
  const designations = new Set([
    ...reserves.map(({ cableDesignation }) => cableDesignation),
    ...assignments.map(({ sourceCableDesignation }) => sourceCableDesignation),
  ]);
  return { reserves, assignments, cables: [...designations].toSorted(naturalCompare) };
}

function compareSources<Splice extends PreviewMuffeAssignment | PreviewPopAssignment>(a: Splice, b: Splice) {
  return (
    naturalCompare(a.sourceCableDesignation, b.sourceCableDesignation) ||
    compareNumbers(a.sourceTube, b.sourceTube)
  );
}

function compareReserves(a: PreviewReserve, b: PreviewReserve) {
  return naturalCompare(a.cableDesignation, b.cableDesignation) || compareNumbers(a.tube, b.tube);
}

function compareKeys(a: { readonly key: string }, b: { readonly key: string }) {
  return a.key.localeCompare(b.key);
}
