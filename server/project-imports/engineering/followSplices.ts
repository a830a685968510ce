import type { ImportModel } from '../../../src/core/contracts/importModel.ts';

/** Tells of a tube whether closures splice it on, and whether one keeps it in reserve, however far away. */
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
    // The set grows while it is walked through.
    for (const here of way) way.add(next.get(here) ?? here);
    return { leadsOn: next.has(tube), isKept: [...way].some((here) => reserves.has(here)) };
  };
}
