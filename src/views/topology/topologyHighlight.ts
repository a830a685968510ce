import type { TopologyHighlightSet, TopologyLayout, TopologyLayoutEdge } from './TopologyModel.ts';

type Relations = ReadonlyMap<string, readonly string[]>;

/** Returns the nodes and cables to highlight while a node is selected. */
export function topologyHighlight(layout: TopologyLayout, selectedId: string | null): TopologyHighlightSet {
  const selected = selectedId === null ? undefined : layout.nodeById.get(selectedId);
  if (!selected) return { nodeIds: new Set(), edgeIds: new Set(), pathToPopIds: [] };

  const { id, kind } = selected;
  const touching = layout.edges.filter((edge) => edge.sourceNodeId === id || edge.targetNodeId === id);
  if (kind === 'POP') return { ...withEnds([id], touching), pathToPopIds: [id] };

  const above = reachFrom([id], layout.parentMap);
  const below = kind === 'MUFFE' ? reachFrom([id], layout.childrenMap) : new Set<string>();
  const chain = layout.edges.filter(
    ({ sourceNodeId, targetNodeId }) =>
      (above.has(targetNodeId) || below.has(sourceNodeId)) &&
      layout.nodeById.get(sourceNodeId)?.level !== layout.nodeById.get(targetNodeId)?.level,
  );
  const nodeIds = new Set([...above, ...below]);
  const loops = kind === 'MUFFE' ? findLoops(layout.edges, nodeIds) : touching.filter(({ isLoop }) => isLoop);
  return { ...withEnds(nodeIds, [...chain, ...loops]), pathToPopIds: findPathToPop(id, layout.parentMap) };
}

function withEnds(nodeIds: Iterable<string>, edges: readonly TopologyLayoutEdge[]) {
  const ends = edges.flatMap(({ sourceNodeId, targetNodeId }) => [sourceNodeId, targetNodeId]);
  return { nodeIds: new Set([...nodeIds, ...ends]), edgeIds: new Set(edges.map(({ id }) => id)) };
}

function reachFrom(ids: Iterable<string>, relations: Relations): Set<string> {
  const reached = new Set(ids);
  // The loop also visits the ids that are added to the set while it runs.
  for (const id of reached) for (const nextId of relations.get(id) ?? []) reached.add(nextId);
  return reached;
}

/** Returns the loops (cables between two cabinets) at these nodes, and all loops that continue from them. */
function findLoops(
  edges: readonly TopologyLayoutEdge[],
  nodeIds: ReadonlySet<string>,
): readonly TopologyLayoutEdge[] {
  const loops = edges.filter(({ isLoop }) => isLoop);
  const neighbours = new Map<string, string[]>();
  for (const { sourceNodeId, targetNodeId } of loops) {
    neighbours.set(sourceNodeId, []);
    neighbours.set(targetNodeId, []);
  }
  for (const { sourceNodeId, targetNodeId } of loops) {
    neighbours.get(sourceNodeId)?.push(targetNodeId);
    neighbours.get(targetNodeId)?.push(sourceNodeId);
  }
  const reached = reachFrom(nodeIds, neighbours);
  return loops.filter(({ sourceNodeId }) => reached.has(sourceNodeId));
}

/** Returns the ids from the POP, or from the leftmost known parent, to the node. */
function findPathToPop(id: string, parentMap: Relations): readonly string[] {
  const path = [id];
  for (let parentId = parentMap.get(id)?.[0]; parentId; parentId = parentMap.get(parentId)?.[0]) {
    path.push(parentId);
  }
  return path.reverse();
}
