import { orthogonalEdgePath, sameLevelEdgePath } from './edgePaths.ts';
import type { TopologyEdge, TopologyLayoutEdge, TopologyLayoutNode } from './TopologyModel.ts';

interface Ends {
  readonly edge: TopologyEdge;
  readonly from: TopologyLayoutNode;
  readonly to: TopologyLayoutNode;
}

/** Position of a cable within a group of cables. */
interface Rank {
  readonly index: number;
  readonly count: number;
}

interface Line {
  readonly writePath: () => string;
  readonly labelX: number;
  readonly labelY: number;
  readonly right: number;
}

/** Minimum distance between a bend and the cards. */
const BEND_MARGIN = 26;
const LABEL_ROOM = 120;

/**
 * Determines the line of each cable. Cables that leave the same card, or connect the same two, run side by side.
 */
export function drawCables(
  edges: readonly TopologyEdge[],
  nodeById: ReadonlyMap<string, TopologyLayoutNode>,
): { readonly edges: readonly TopologyLayoutEdge[]; readonly right: number } {
  const cables = edges.flatMap((edge) => orient(edge, nodeById));
  const fanRanks = rankWithin(cables, ({ from }) => from.id);
  const parallelRanks = rankWithin(cables, ({ from, to }) => `${from.id}\n${to.id}`);

  let right = 0;
  const drawn = cables.map((cable, index) => {
    const fan = fanRanks[index] ?? ALONE;
    const parallel = parallelRanks[index] ?? ALONE;
    const line =
      cable.from.level === cable.to.level
        ? drawBracket(cable, index, parallel)
        : drawToNextColumn(cable, fan, parallel);
    right = Math.max(right, line.right);
    const { edge, from, to } = cable;
    // Add new fields before the spread: after it, they make creating the object twenty times slower.
    return {
      sourceNodeId: from.id,
      targetNodeId: to.id,
      // Lazy, since only cables that come into view need their path.
      get path() {
        return line.writePath();
      },
      labelX: Math.round(line.labelX),
      labelY: Math.round(line.labelY),
      ...edge,
      isLoop: edge.isLoop || edge.type === 'KVZ_TO_KVZ',
      isTransit: edge.isTransit || edge.type === 'MUFFE_TO_MUFFE',
    };
  });
  return { edges: drawn, right };
}

function orient(edge: TopologyEdge, nodeById: ReadonlyMap<string, TopologyLayoutNode>): Ends[] {
  const source = nodeById.get(edge.sourceId);
  const target = nodeById.get(edge.targetId);
  if (!source || !target) return [];
  const isReversed = source.level === target.level ? source.y > target.y : source.level > target.level;
  return [isReversed ? { edge, from: target, to: source } : { edge, from: source, to: target }];
}

function drawBracket({ from, to }: Ends, index: number, parallel: Rank): Line {
  const width = 52 + ((index + parallel.index) % 4) * 20;
  const offset = spread(parallel, 14);
  const shift = clamp(offset, -18, 18);
  const x = from.x + from.width;
  const { path, labelX, labelY } = sameLevelEdgePath(x, centreY(from) + shift, centreY(to) + shift, width);
  return { writePath: () => path, labelX, labelY: labelY + offset, right: x + width + LABEL_ROOM };
}

function drawToNextColumn({ from, to }: Ends, fan: Rank, parallel: Rank): Line {
  const parallelOffset = spread(parallel, 14);
  const x1 = from.x + from.width;
  const y1 = centreY(from) + clamp(spread(fan, 10), -24, 24);
  const x2 = to.x;
  const y2 = centreY(to) + clamp(parallelOffset, -20, 20);
  const fanShift = fan.count > 1 ? ((fan.index % 3) - 1) * 14 : 0;
  const bendX = clamp((x1 + x2) / 2 + fanShift + spread(parallel, 16), x1 + BEND_MARGIN, x2 - BEND_MARGIN);
  return {
    writePath: () => orthogonalEdgePath(x1, y1, x2, y2, bendX),
    labelX: bendX,
    labelY: (y1 + y2) / 2 - 8 + parallelOffset,
    right: x2,
  };
}

/** Returns how far to shift a cable so that the cables of a group are spaced evenly around the middle. */
function spread({ index, count }: Rank, distance: number): number {
  return (index - (count - 1) / 2) * distance;
}

const ALONE: Rank = { index: 0, count: 1 };

function rankWithin(cables: readonly Ends[], nameGroup: (cable: Ends) => string): readonly Rank[] {
  const countByGroup = new Map<string, number>();
  const places = cables.map((cable) => {
    const group = nameGroup(cable);
    const index = countByGroup.get(group) ?? 0;
    countByGroup.set(group, index + 1);
    return { group, index };
  });
  return places.map(({ group, index }) => ({ index, count: countByGroup.get(group) ?? 1 }));
}

function centreY({ y, height }: TopologyLayoutNode): number {
  return y + height / 2;
}

function clamp(value: number, min: number, max: number): number {
  return Math.min(max, Math.max(min, value));
}
