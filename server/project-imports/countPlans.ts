import type { ImportModel } from '../../src/core/contracts/importModel.ts';

/**
 * The splices and reserves that the project of a model begins with. A house gets no splice of its own: the tube that leads
 * there is kept for it.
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
