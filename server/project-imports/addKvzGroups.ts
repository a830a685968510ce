import type { ImportCable } from '../../src/core/contracts/importModel.ts';
import type { PlanReading } from './readPlans.ts';

/** The cables with what their cabinets do with each tube, as it follows from the splice plans. */
export function addKvzGroups(
  cables: readonly ImportCable[],
  { muffePlans, popPlans }: PlanReading,
): ImportCable[] {
  const sources = new Map<string, string>();
  for (const { targetCableKey, targetTube, sourceCableKey, sourceTube } of muffePlans.flatMap(
    ({ assignments }) => assignments,
  )) {
    if (targetCableKey) sources.set(`${targetCableKey} ${targetTube}`, `${sourceCableKey} ${sourceTube}`);
  }
  const reserves = new Set(
    [...muffePlans, ...popPlans].flatMap((plan) =>
      plan.reserves.map(({ cableKey, tube }) => `${cableKey} ${tube}`),
    ),
  );
  const isReserveByPopTube = new Map<string, boolean>(
    popPlans.flatMap(({ assignments }) =>
      assignments.map(
        ({ sourceCableKey, sourceTube, isReserveDownstream }) =>
          [`${sourceCableKey} ${sourceTube}`, isReserveDownstream] as const,
      ),
    ),
  );

  const findUse = (tube: string) => {
    if (reserves.has(tube)) return 'UNWIRED_RESERVE';
    const way = new Set<string>([tube]);
    // The set grows while it is walked through, up to the POP.
    for (const step of way) {
      const source = sources.get(step);
      if (source !== undefined) way.add(source);
    }
    const isReserve = [...way]
      .map((step) => isReserveByPopTube.get(step))
      .find((found) => found !== undefined);
    if (isReserve) return 'WIRED_RESERVE';
    return isReserve === false || way.size > 1 ? 'ACTIVE' : null;
  };

  return cables.map((cable) => {
    if (cable.endB.kind !== 'KVZ') return cable;
    const numbers = cable.tubes.map(({ number }) => number);
    // A cabinet uses whatever another one passes on.
    if (cable.connectionType === 'KVZ_TO_KVZ') return { ...cable, kvzActiveGroups: numbers };
    const usedAs = (use: ReturnType<typeof findUse>) =>
      numbers.filter((number) => findUse(`${cable.key} ${number}`) === use);
    return {
      ...cable,
      kvzActiveGroups: usedAs('ACTIVE'),
      kvzReserveWiredGroups: usedAs('WIRED_RESERVE'),
      kvzReserveUnwiredGroups: usedAs('UNWIRED_RESERVE'),
    };
  });
}
