import type { ImportCable } from '../../src/core/contracts/importModel.ts';
import type { SpliceLine } from './readSpliceMap.ts';
import { keyOfTube, type Tube } from './Tube.ts';
import type { TubeRoutes } from './TubeRoutes.ts';

/** The cables with what their cabinets do with each tube, as it follows from the splices before them. */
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
    // A cabinet uses whatever another one passes on.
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
