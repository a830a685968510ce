import type { TraceKind } from '../../core/contracts/routeTrace.ts';
import { listCablesAt } from './cableEnds.ts';
import type { Network, TubeUse } from './indexNetwork.ts';
import { sourceTubeOf, type Tube } from './tubes.ts';

/**
 * Lists the tubes from which the signal paths of an object are traced. Contains only tubes that a plan mentions.
 */
export function listStartTubes(network: Network, kind: TraceKind, objectId: string): readonly Tube[] {
  switch (kind) {
    case 'CableConnection':
      return listPlannedTubes(network, objectId);
    case 'Kvz':
      return listCablesAt(network.cables.values(), objectId).flatMap(({ id }) =>
        listPlannedTubes(network, id),
      );
    case 'Muffe':
    case 'Pop':
      return [
        ...listSpliceSources(network, ({ nodeId }) => nodeId === objectId),
        ...network.reserves.filter(({ nodeId }) => nodeId === objectId).map(({ tube }) => tube),
      ];
  }
}

export function listSpliceSources(
  { splices }: Network,
  isWanted: (splice: Network['splices'][number]) => boolean,
): Tube[] {
  return splices
    .filter((splice) => splice.isOnPath && isWanted(splice))
    .flatMap(({ assignment }) => sourceTubeOf(assignment) ?? []);
}

function listPlannedTubes({ tubes }: Network, cableId: string): Tube[] {
  return [...(tubes.get(cableId) ?? [])]
    .filter(([, use]) => isOnPath(use))
    .map(([number]) => ({ cableId, number }))
    .sort((a, b) => a.number - b.number);
}

function isOnPath({ splices, reserves }: TubeUse): boolean {
  return reserves.length > 0 || splices.some((splice) => splice.isOnPath);
}
