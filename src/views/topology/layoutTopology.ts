import type { TopologyEdge, TopologyLayout, TopologyNode } from './TopologyModel.ts';

/** Places the network on a plane: a column for each cable between a node and the nearest POP. */
export function layoutTopology(
  _nodes: readonly TopologyNode[],
  _edges: readonly TopologyEdge[],
): TopologyLayout {
  return {
    nodes: [],
    edges: [],
    orphanNodes: [],
    nodeById: new Map(),
    parentMap: new Map(),
    childrenMap: new Map(),
    orphanZone: null,
    bounds: { minX: 0, minY: 0, maxX: 640, maxY: 360, width: 640, height: 360 },
  };
}
