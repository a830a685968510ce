import type { TopologyEdge, TopologyNode, TopologyNodeKind } from './TopologyModel.ts';

export interface TopologyLevels {
  /** In the order in which the search reached the nodes. */
  readonly levelById: ReadonlyMap<string, number>;
  readonly parentMap: ReadonlyMap<string, readonly string[]>;
  readonly childrenMap: ReadonlyMap<string, readonly string[]>;
}

/**
 * If a part of the network has no POP, the search starts at one of its closures, or else at one of its cabinets.
 * The number is the column of that node.
 */
const FIRST_LEVELS: readonly (readonly [TopologyNodeKind, number])[] = [
  ['MUFFE', 1],
  ['KVZ', 2],
];

/**
 * Determines each node's level: the number of cables to the nearest POP. Expects connected nodes in label order.
 */
export function findLevels(nodes: readonly TopologyNode[], edges: readonly TopologyEdge[]): TopologyLevels {
  const neighboursById = findNeighbours(nodes, edges);
  const levelById = new Map<string, number>();
  const parentMap = new Map<string, string[]>(nodes.map(({ id }) => [id, []]));
  const childrenMap = new Map<string, string[]>(nodes.map(({ id }) => [id, []]));

  walkFrom(idsOf('POP'), 0);
  for (const [kind, level] of FIRST_LEVELS) {
    for (const id of idsOf(kind)) if (!levelById.has(id)) walkFrom([id], level);
  }
  return { levelById, parentMap, childrenMap };

  function idsOf(kind: TopologyNodeKind): string[] {
    return nodes.filter((node) => node.kind === kind).map(({ id }) => id);
  }

  /** Searches breadth-first. Each node is queued once, when its level is set. */
  function walkFrom(queue: string[], firstLevel: number): void {
    for (const id of queue) levelById.set(id, firstLevel);
    for (const id of queue) {
      const nextLevel = (levelById.get(id) ?? 0) + 1;
      for (const neighbourId of neighboursById.get(id) ?? []) {
        if (!levelById.has(neighbourId)) {
          levelById.set(neighbourId, nextLevel);
          queue.push(neighbourId);
        }
        if (levelById.get(neighbourId) === nextLevel) {
          childrenMap.get(id)?.push(neighbourId);
          parentMap.get(neighbourId)?.push(id);
        }
      }
    }
  }
}

/**
 * Lists the neighbours of each node once, in label order. Those at the end of a loop (a cable between two cabinets)
 * come last.
 */
function findNeighbours(
  nodes: readonly TopologyNode[],
  edges: readonly TopologyEdge[],
): ReadonlyMap<string, ReadonlySet<string>> {
  const rankById = new Map(nodes.map(({ id }, rank) => [id, rank]));
  const links = edges.flatMap(({ type, sourceId, targetId }) => {
    const loopRank = type === 'KVZ_TO_KVZ' ? nodes.length : 0;
    return [
      { from: sourceId, to: targetId, rank: loopRank + (rankById.get(targetId) ?? 0) },
      { from: targetId, to: sourceId, rank: loopRank + (rankById.get(sourceId) ?? 0) },
    ];
  });
  const neighboursById = new Map<string, Set<string>>(nodes.map(({ id }) => [id, new Set()]));
  for (const { from, to } of links.sort((a, b) => a.rank - b.rank)) neighboursById.get(from)?.add(to);
  return neighboursById;
}
