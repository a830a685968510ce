import type { TopologyLayout, TopologyLayoutEdge } from './TopologyModel.ts';

interface CableReach {
  readonly relatedNodeIds: readonly string[];
  /** Names of these nodes, without that of the POP passed to the function. */
  readonly relatedLabels: readonly string[];
}
export type FindCableReach = (cableId: string | null, popId: string) => CableReach;

const NOTHING: CableReach = { relatedNodeIds: [], relatedLabels: [] };

/** Returns a function that finds the ends of a cable and all nodes that the cable feeds. Results are cached. */
export function createCableReach({ edges, nodeById, childrenMap }: TopologyLayout): FindCableReach {
  const edgeById = new Map(edges.map((edge) => [edge.id, edge]));
  const known = new Map<string, CableReach>();

  return (cableId, popId) => {
    const edge = edgeById.get(cableId ?? '');
    if (!edge) return NOTHING;
    const key = `${edge.id}:${popId}`;
    const reach = known.get(key) ?? follow(edge, popId);
    known.set(key, reach);
    return reach;
  };

  function follow({ sourceNodeId, targetNodeId }: TopologyLayoutEdge, popId: string): CableReach {
    const reached = new Set([sourceNodeId, targetNodeId]);
    const fed = [targetNodeId];
    // The loop also visits the ids that are added while it runs.
    for (const id of fed) {
      for (const childId of childrenMap.get(id) ?? []) {
        if (reached.has(childId)) continue;
        reached.add(childId);
        fed.push(childId);
      }
    }
    const relatedNodeIds = [...reached];
    return {
      relatedNodeIds,
      relatedLabels: relatedNodeIds.flatMap((id) => (id === popId ? [] : (nodeById.get(id)?.label ?? []))),
    };
  }
}
