import type { TopologyLayout, TopologyLayoutEdge } from './TopologyModel.ts';

interface CableReach {
  readonly relatedNodeIds: readonly string[];
  /** Without the POP that asks. */
  readonly relatedLabels: readonly string[];
}
export type FindCableReach = (cableId: string | null, popId: string) => CableReach;

const NOTHING: CableReach = { relatedNodeIds: [], relatedLabels: [] };

/** Finds the ends of a cable and everything fed through it. Each cable is followed once, when it is first asked for. */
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
    // The list grows while it is walked.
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
