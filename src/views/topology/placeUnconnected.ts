/*
 * Arranges the nodes that have no cables as a grid in an area of its own, and returns that area's
 * extent so that the bounds can include it. It needs the finished columns, because their lower
 * edge and their number determine where the grid starts and how wide it is.
 */
import type { TopologyColumns } from './placeColumns.ts';
import type { TopologyLayout, TopologyLayoutNode, TopologyNode } from './TopologyModel.ts';
import {
  TOPOLOGY_MARGIN_X,
  TOPOLOGY_MARGIN_Y,
  TOPOLOGY_NODE_HEIGHT,
  TOPOLOGY_NODE_WIDTH,
  TOPOLOGY_ORPHAN_GAP,
  TOPOLOGY_ORPHAN_HEADER,
  TOPOLOGY_ROW_GAP,
} from './topologyMeasures.ts';

interface UnconnectedZone {
  readonly nodes: readonly TopologyLayoutNode[];
  readonly area: TopologyLayout['orphanZone'];
  readonly right: number;
}

const KIND_ORDER = { KVZ: 0, MUFFE: 1, POP: 2 };
const GAP = 32;
const PADDING_BOTTOM = 24;

/** Places nodes without cables below the network, in rows of two to four. Expects the nodes in label order. */
export function placeUnconnected(
  unconnected: readonly TopologyNode[],
  network: TopologyColumns,
): UnconnectedZone {
  // A right edge of 0 has no effect on the maximum that the caller takes.
  if (unconnected.length === 0) return { nodes: [], area: null, right: 0 };

  // Without a network, the area moves up to the margin.
  const top = network.nodes.length > 0 ? network.bottom + TOPOLOGY_ORPHAN_GAP : TOPOLOGY_MARGIN_Y;
  const columnCount = Math.min(4, Math.max(2, network.columnCount));
  // The sort is stable, so nodes of the same kind stay in label order.
  const nodes = unconnected
    .toSorted((a, b) => KIND_ORDER[a.kind] - KIND_ORDER[b.kind])
    .map((node, index) => ({
      x: TOPOLOGY_MARGIN_X + (index % columnCount) * (TOPOLOGY_NODE_WIDTH + GAP),
      y:
        top +
        TOPOLOGY_ORPHAN_HEADER +
        Math.floor(index / columnCount) * (TOPOLOGY_NODE_HEIGHT + TOPOLOGY_ROW_GAP),
      width: TOPOLOGY_NODE_WIDTH,
      height: TOPOLOGY_NODE_HEIGHT,
      level: -1,
      orphan: true,
      ...node,
    }));
  // The last node is always in the lowest row, even if that row isn't full.
  const lastY = nodes.at(-1)?.y ?? top;
  return {
    nodes,
    area: { y: top, height: lastY + TOPOLOGY_NODE_HEIGHT - top + PADDING_BOTTOM },
    right: Math.max(...nodes.slice(0, columnCount).map(({ x, width }) => x + width)),
  };
}
