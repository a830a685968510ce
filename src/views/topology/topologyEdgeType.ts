import type { TopologyEdgeType, TopologyNodeKind } from './TopologyModel.ts';

const typeByKinds: Readonly<Record<string, TopologyEdgeType>> = {
  KVZ_POP: 'POP_TO_KVZ',
  MUFFE_POP: 'MUFFE_TO_POP',
  MUFFE_MUFFE: 'MUFFE_TO_MUFFE',
  KVZ_MUFFE: 'MUFFE_TO_KVZ',
};

/** Returns the type of a cable between two nodes, whichever of them comes first. */
export function topologyEdgeType(kind: TopologyNodeKind, otherKind: TopologyNodeKind): TopologyEdgeType {
  return typeByKinds[`${kind}_${otherKind}`] ?? typeByKinds[`${otherKind}_${kind}`] ?? 'KVZ_TO_KVZ';
}
