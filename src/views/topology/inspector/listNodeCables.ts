import type { TopologyLayoutEdge } from '../TopologyModel.ts';

export interface NodeCable {
  readonly edge: TopologyLayoutEdge;
  /** The node at the other end. */
  readonly peerId: string;
}

export interface NodeCables {
  readonly incoming: readonly NodeCable[];
  /** Includes every loop (a cable between two cabinets), whichever of its ends the node is. */
  readonly outgoing: readonly NodeCable[];
}

export function listNodeCables(nodeId: string, edges: readonly TopologyLayoutEdge[]): NodeCables {
  const incoming: NodeCable[] = [];
  const outgoing: NodeCable[] = [];
  for (const edge of edges) {
    const { sourceNodeId, targetNodeId, isLoop } = edge;
    if (sourceNodeId === nodeId) outgoing.push({ edge, peerId: targetNodeId });
    else if (targetNodeId === nodeId) (isLoop ? outgoing : incoming).push({ edge, peerId: sourceNodeId });
  }
  return { incoming, outgoing };
}
