import type { TopologyLayoutEdge, TopologyLayoutNode } from './TopologyModel.ts';
import type { Area } from './topologyViewport.ts';

/** Maximum vertical distance of a cable from the middle of its cards. */
const CABLE_SLACK = 32;
/** How far a cable's text can extend to each side of its bend. */
const LABEL_SLACK = 110;

/**
 * Selects the nodes and cables that are at least partly inside the area. Nodes in `keptIds` are always selected.
 */
export function selectDrawn(
  area: Area,
  nodes: readonly TopologyLayoutNode[],
  edges: readonly TopologyLayoutEdge[],
  nodeById: ReadonlyMap<string, TopologyLayoutNode>,
  keptIds: readonly (string | null | undefined)[],
) {
  return {
    nodes: nodes.filter((node) => keptIds.includes(node.id) || reachesCard(area, node)),
    edges: edges.filter((edge) => {
      const source = nodeById.get(edge.sourceNodeId);
      const target = nodeById.get(edge.targetNodeId);
      return source !== undefined && target !== undefined && reachesCable(area, edge, source, target);
    }),
  };
}

function reachesCard(area: Area, { x, y, width, height }: TopologyLayoutNode): boolean {
  return reaches(area, x, x + width, y, y + height);
}

/**
 * Checks the three parts of a cable: horizontal from the first card, vertical at its text, horizontal to the
 * second.
 */
function reachesCable(
  area: Area,
  { labelX }: TopologyLayoutEdge,
  source: TopologyLayoutNode,
  target: TopologyLayoutNode,
): boolean {
  const levelOf = ({ y, height }: TopologyLayoutNode) => y + height / 2;
  const from = levelOf(source);
  const to = levelOf(target);
  const arrival = source.x === target.x ? target.x + target.width : target.x;
  return (
    reaches(area, source.x + source.width, labelX, from - CABLE_SLACK, from + CABLE_SLACK) ||
    reaches(
      area,
      labelX - LABEL_SLACK,
      labelX + LABEL_SLACK,
      Math.min(from, to) - CABLE_SLACK,
      Math.max(from, to) + CABLE_SLACK,
    ) ||
    reaches(area, Math.min(labelX, arrival), Math.max(labelX, arrival), to - CABLE_SLACK, to + CABLE_SLACK)
  );
}

function reaches(area: Area, left: number, right: number, top: number, bottom: number): boolean {
  return left <= area.right && right >= area.left && top <= area.bottom && bottom >= area.top;
}
