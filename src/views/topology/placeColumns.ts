/*
 * Gives each connected node its coordinates, working through the columns from left to right. Each
 * column is sorted and placed by the rows and heights already recorded for its parents, so parents
 * have to be in a column further left. Two maps carry these values from one column to the next,
 * and the lowest card edge is tracked along the way.
 */
import type { TopologyLayoutNode, TopologyNode } from './TopologyModel.ts';
import {
  TOPOLOGY_LEVEL_GAP,
  TOPOLOGY_MARGIN_X,
  TOPOLOGY_MARGIN_Y,
  TOPOLOGY_NODE_HEIGHT,
  TOPOLOGY_NODE_WIDTH,
  TOPOLOGY_ROW_GAP,
} from './topologyMeasures.ts';

export interface TopologyColumns {
  /** Column by column, each from top to bottom. */
  readonly nodes: readonly TopologyLayoutNode[];
  readonly columnCount: number;
  readonly right: number;
  readonly bottom: number;
}

const COLUMN_PITCH = TOPOLOGY_NODE_WIDTH + TOPOLOGY_LEVEL_GAP;
const ROW_PITCH = TOPOLOGY_NODE_HEIGHT + TOPOLOGY_ROW_GAP;

/**
 * Places the nodes in their columns, sorted by the positions of their parents so that cables stay short. Expects
 * the nodes in label order.
 */
export function placeColumns(
  connected: readonly TopologyNode[],
  levelById: ReadonlyMap<string, number>,
  parentMap: ReadonlyMap<string, readonly string[]>,
): TopologyColumns {
  // Without any levels there is still one column, so `right` stays a valid coordinate.
  const columnCount = 1 + Math.max(0, ...levelById.values());
  const columns: TopologyNode[][] = Array.from({ length: columnCount }, () => []);
  for (const node of connected) columns[levelById.get(node.id) ?? 0]?.push(node);

  const rowById = new Map<string, number>();
  const yById = new Map<string, number>();
  // Tracked over all columns, since a short column can reach lower than a long one if its parents
  // are low.
  let bottom = TOPOLOGY_MARGIN_Y;
  const nodes = columns.flatMap((column, level) => {
    let freeY = TOPOLOGY_MARGIN_Y;
    return sortByParents(column, parentMap, rowById).map((node, row) => {
      // A node moves down to the mean height of its parents but never up into the card above it.
      // With parents at 48 and 166 it is placed at 107; if the column is only free from 166 on, it
      // is placed there.
      const y = Math.round(Math.max(freeY, meanOfParents(node, parentMap, yById) ?? freeY));
      rowById.set(node.id, row);
      yById.set(node.id, y);
      freeY = y + ROW_PITCH;
      bottom = Math.max(bottom, y + TOPOLOGY_NODE_HEIGHT);
      return {
        x: TOPOLOGY_MARGIN_X + level * COLUMN_PITCH,
        y,
        width: TOPOLOGY_NODE_WIDTH,
        height: TOPOLOGY_NODE_HEIGHT,
        level,
        orphan: false,
        ...node,
      };
    });
  });
  const right = TOPOLOGY_MARGIN_X + (columnCount - 1) * COLUMN_PITCH + TOPOLOGY_NODE_WIDTH;
  return { nodes, columnCount, right, bottom };
}

/** Nodes without parents come last. Nodes with the same parents stay in label order. */
function sortByParents(
  column: readonly TopologyNode[],
  parentMap: ReadonlyMap<string, readonly string[]>,
  rowById: ReadonlyMap<string, number>,
): readonly TopologyNode[] {
  // Differences up to 1e-6 count as equal, so rounding errors in the means can't disturb the label
  // order, which the stable sort keeps.
  return column
    .map((node) => ({ node, meanRow: meanOfParents(node, parentMap, rowById) ?? Number.MAX_VALUE }))
    .sort((a, b) => (Math.abs(a.meanRow - b.meanRow) > 1e-6 ? a.meanRow - b.meanRow : 0))
    .map(({ node }) => node);
}

function meanOfParents(
  { id }: TopologyNode,
  parentMap: ReadonlyMap<string, readonly string[]>,
  valueById: ReadonlyMap<string, number>,
): number | undefined {
  const parentIds = parentMap.get(id) ?? [];
  // Undefined lets each caller choose its own fallback: the end of the column when sorting, the
  // next free height when placing.
  if (parentIds.length === 0) return undefined;
  return parentIds.reduce((sum, parentId) => sum + (valueById.get(parentId) ?? 0), 0) / parentIds.length;
}
