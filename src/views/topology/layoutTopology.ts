/*
 * Turns plain lists of nodes and cables into a complete drawing with coordinates. The input is
 * first cleaned and sorted, then split into nodes with and without cables. Levels decide the
 * columns, the columns decide where the area for unconnected nodes begins, and cables come last
 * because they need the position of every card. The bounds are then taken from all three results.
 */
import { compareCaseless } from './compareCaseless.ts';
import { drawCables } from './drawCables.ts';
import { findLevels } from './findLevels.ts';
import { placeColumns } from './placeColumns.ts';
import { placeUnconnected } from './placeUnconnected.ts';
import type { TopologyEdge, TopologyLayout, TopologyNode } from './TopologyModel.ts';
import { TOPOLOGY_MARGIN_X, TOPOLOGY_MARGIN_Y } from './topologyMeasures.ts';

const MIN_WIDTH = 640;
const MIN_HEIGHT = 360;

/**
 * Lays out the network: a node's column is the number of cables between it and the nearest POP. Nodes without
 * cables are below the network. The same network always results in the same drawing.
 */
export function layoutTopology(
  allNodes: readonly TopologyNode[],
  allEdges: readonly TopologyEdge[],
): TopologyLayout {
  if (allNodes.length === 0) return EMPTY_LAYOUT;

  // Sorting here gives both placing steps the label order that they expect. It doesn't change the
  // caller's array, since `firstOfEachId` returns a new one.
  const nodes = firstOfEachId(allNodes).sort(compareLabels);
  // Must precede the split: a node whose only cable is dropped here counts as unconnected.
  const edges = selectCables(allEdges, new Set(nodes.map(({ id }) => id)));
  const connectedIds = new Set(edges.flatMap(({ sourceId, targetId }) => [sourceId, targetId]));
  const connected = nodes.filter(({ id }) => connectedIds.has(id));
  const unconnected = nodes.filter(({ id }) => !connectedIds.has(id));

  const { levelById, parentMap, childrenMap } = findLevels(connected, edges);
  const columns = placeColumns(connected, levelById, parentMap);
  const zone = placeUnconnected(unconnected, columns);
  const nodeById = new Map([...columns.nodes, ...zone.nodes].map((node) => [node.id, node]));
  const cables = drawCables(edges, nodeById);

  const maxX = Math.max(columns.right, zone.right, cables.right) + TOPOLOGY_MARGIN_X;
  // The area is below the columns, so its end decides if there is one.
  const maxY = (zone.area ? zone.area.y + zone.area.height : columns.bottom) + TOPOLOGY_MARGIN_Y;
  return {
    nodes: [...nodeById.values()],
    edges: cables.edges,
    orphanNodes: zone.nodes,
    nodeById,
    parentMap,
    childrenMap,
    orphanZone: zone.area,
    bounds: boundsTo(maxX, maxY),
  };
}

/**
 * `maxX` and `maxY` keep the real extent, while width and height have a minimum: 322 by 250 gives
 * 640 by 360.
 */
function boundsTo(maxX: number, maxY: number): TopologyLayout['bounds'] {
  return {
    minX: 0,
    minY: 0,
    maxX,
    maxY,
    width: Math.max(MIN_WIDTH, maxX),
    height: Math.max(MIN_HEIGHT, maxY),
  };
}

const EMPTY_LAYOUT: TopologyLayout = {
  nodes: [],
  edges: [],
  orphanNodes: [],
  nodeById: new Map(),
  parentMap: new Map(),
  childrenMap: new Map(),
  orphanZone: null,
  bounds: boundsTo(MIN_WIDTH, MIN_HEIGHT),
};

const { compare: compareIds } = new Intl.Collator();

function compareLabels(a: TopologyNode, b: TopologyNode): number {
  // The id decides between equal labels, so the order doesn't depend on the input.
  return compareCaseless(a.label, b.label) || compareIds(a.id, b.id);
}

function selectCables(edges: readonly TopologyEdge[], nodeIds: ReadonlySet<string>): TopologyEdge[] {
  return firstOfEachId(edges).filter(
    ({ sourceId, targetId }) => sourceId !== targetId && nodeIds.has(sourceId) && nodeIds.has(targetId),
  );
}

/**
 * Items with an empty id are dropped. The rest keep their order.
 */
function firstOfEachId<Item extends { readonly id: string }>(items: readonly Item[]): Item[] {
  const itemById = new Map<string, Item>();
  for (const item of items) if (item.id && !itemById.has(item.id)) itemById.set(item.id, item);
  return [...itemById.values()];
}
