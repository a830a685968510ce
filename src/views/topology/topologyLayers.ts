import type {
  TopologyLayout,
  TopologyLayoutEdge,
  TopologyLayoutNode,
  TopologyNodeKind,
} from './TopologyModel.ts';

/** Which parts of the drawing are switched on. */
export interface TopologyLayers {
  readonly pop: boolean;
  readonly muffe: boolean;
  readonly kvz: boolean;
  readonly labels: boolean;
}

export const allLayers: TopologyLayers = { pop: true, muffe: true, kvz: true, labels: true };

export const layerOfKind = { POP: 'pop', MUFFE: 'muffe', KVZ: 'kvz' } as const satisfies Readonly<
  Record<TopologyNodeKind, keyof TopologyLayers>
>;

/** A cable shows with both its ends. */
export function selectVisible({ nodes, edges, nodeById }: TopologyLayout, layers: TopologyLayers) {
  const isOn = (node: TopologyLayoutNode | undefined) => node !== undefined && layers[layerOfKind[node.kind]];
  const hasBothEnds = ({ sourceNodeId, targetNodeId }: TopologyLayoutEdge) =>
    isOn(nodeById.get(sourceNodeId)) && isOn(nodeById.get(targetNodeId));
  return { nodes: nodes.filter(isOn), edges: edges.filter(hasBothEnds) };
}
