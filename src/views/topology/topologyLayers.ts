import type {
  TopologyLayout,
  TopologyLayoutEdge,
  TopologyLayoutNode,
  TopologyNodeKind,
} from './TopologyModel.ts';

/** The parts of the drawing that the user can switch on and off. */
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

/** Selects the visible nodes and cables. A cable is only visible if both its ends are. */
export function selectVisible({ nodes, edges, nodeById }: TopologyLayout, layers: TopologyLayers) {
  const isOn = (node: TopologyLayoutNode | undefined) => node !== undefined && layers[layerOfKind[node.kind]];
  const hasBothEnds = ({ sourceNodeId, targetNodeId }: TopologyLayoutEdge) =>
    isOn(nodeById.get(sourceNodeId)) && isOn(nodeById.get(targetNodeId));
  return { nodes: nodes.filter(isOn), edges: edges.filter(hasBothEnds) };
}
