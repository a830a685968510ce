import type { ImportModel } from '../../../src/core/contracts/importModel.ts';

/**
 * Returns whether closures splice a tube onward, and whether any closure on the way keeps its fibres in reserve.
 */
export function followSplices({ muffePlans }: Pick<ImportModel, 'muffePlans'>) {
  const splices = muffePlans.flatMap(({ assignments }) => assignments);
  const next = new Map(
    splices.map((splice) => [
      `${splice.sourceCableKey}#${splice.sourceTube}`,
      `${splice.targetCableKey}#${splice.targetTube}`,
    ]),
  );
  const reserves = new Set(
    muffePlans.flatMap((plan) => plan.reserves.map(({ cableKey, tube }) => `${cableKey}#${tube}`)),
  );
  return (tube: string) => {
    const way = new Set([tube]);
    // The set grows during the loop.
    for (const here of way) way.add(next.get(here) ?? here);
    return { leadsOn: next.has(tube), isKept: [...way].some((here) => reserves.has(here)) };
  };
}
