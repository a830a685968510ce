import type { TopologyLayoutEdge } from '../TopologyModel.ts';

export interface NodeCable {
  readonly edge: TopologyLayoutEdge;
  /** Where it leads to, or comes from. */
  readonly peerId: string;
}

export interface NodeCables {
  readonly incoming: readonly NodeCable[];
  /** With every loop, whichever end the node is. */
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
