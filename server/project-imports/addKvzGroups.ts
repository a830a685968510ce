import type { ImportCable } from '../../src/core/contracts/importModel.ts';
import type { SpliceLine } from './readSpliceMap.ts';
import { keyOfTube, type Tube } from './Tube.ts';
import type { TubeRoutes } from './TubeRoutes.ts';

/**
 * Adds to the cables which of their tubes are active or in reserve at the cabinet, derived from the splices
 * upstream.
 */
export function addKvzGroups(
  cables: readonly ImportCable[],
  spliceLines: readonly SpliceLine[],
  routes: TubeRoutes,
): ImportCable[] {
  const usesAtMuffe = new Map(
    spliceLines.flatMap(({ target, kind }) =>
      target ? [[keyOfTube(target), kind === 'RESERVE' ? 'UNWIRED_RESERVE' : 'ACTIVE'] as const] : [],
    ),
  );
  const findUse = (tube: Tube) => {
    const atPop = routes.evsLineOf(tube);
    if (atPop?.isReserve) return atPop.kind === 'RESERVE' ? 'UNWIRED_RESERVE' : 'WIRED_RESERVE';
    return atPop ? 'ACTIVE' : usesAtMuffe.get(keyOfTube(tube));
  };
  return cables.map((cable) => {
    if (cable.endB.kind !== 'KVZ') return cable;
    const numbers = cable.tubes.map(({ number }) => number);
    // A cabinet that is fed by another one uses every tube that arrives.
    if (cable.connectionType === 'KVZ_TO_KVZ') return { ...cable, kvzActiveGroups: numbers };
    const usedAs = (use: ReturnType<typeof findUse>) =>
      numbers.filter((number) => findUse({ cable, number }) === use);
    return {
      ...cable,
      kvzActiveGroups: usedAs('ACTIVE'),
      kvzReserveWiredGroups: usedAs('WIRED_RESERVE'),
      kvzReserveUnwiredGroups: usedAs('UNWIRED_RESERVE'),
    };
  });
}
