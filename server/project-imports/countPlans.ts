import type { ImportModel } from '../../src/core/contracts/importModel.ts';

/**
 * Counts the splices and reserves with which the model's project starts. A tube that leads to a house is kept in
 * reserve for it and not spliced.
 */
export function countPlans({ muffePlans, popPlans }: ImportModel) {
  const lines = muffePlans.flatMap(({ assignments }) => assignments);
  const splices = lines.filter(({ targetKind }) => targetKind !== 'HOUSE_DROP');
  const reservesOf = (plans: readonly { readonly reserves: readonly unknown[] }[]) =>
    plans.reduce((sum, { reserves }) => sum + reserves.length, 0);
  return {
    transits: splices.filter(({ isTransit }) => isTransit).length,
    muffeSplices: splices.length,
    popSplices: popPlans.reduce((sum, { assignments }) => sum + assignments.length, 0),
    muffeReserves: reservesOf(muffePlans) + lines.length - splices.length,
    popReserves: reservesOf(popPlans),
  };
}
