import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import { nameMark } from '../../core/display/cableTwins.ts';
import { nameCableBesideEnds } from '../../core/display/nameCable.ts';
import type { TopologyEdge, TopologyNode } from './TopologyModel.ts';
import { topologyEdgeType } from './topologyEdgeType.ts';

/** Describes a cable for the drawing. Returns undefined if the cable doesn't connect two different nodes. */
export function describeEdge(
  cable: PackageCable,
  nodeById: ReadonlyMap<string, TopologyNode>,
  /** All cables of the package. */
  cables: readonly PackageCable[],
): TopologyEdge | undefined {
  const [source, target] = findEnds(cable, nodeById);
  if (!source || !target || source === target) return undefined;
  const type = topologyEdgeType(source.kind, target.kind);
  return {
    id: cable.id,
    type,
    sourceId: source.id,
    targetId: target.id,
    label: nameCableBesideEnds(cable, cables),
    mark: nameMark(cable, cables),
    rezizCount: cable.rezizCount ?? null,
    cableColor: cable.cableColor ?? null,
    lengthMeters: cable.calculatedLength == null ? null : String(cable.calculatedLength),
    isLoop: type === 'KVZ_TO_KVZ',
    isTransit: type === 'MUFFE_TO_MUFFE',
    markers: cable.ends.map(({ side, marker = null }) => ({ side, marker })),
  };
}

function findEnds(
  { endpoints = [], popId, muffeAId, muffeBId, kvzId }: PackageCable,
  nodeById: ReadonlyMap<string, TopologyNode>,
): readonly (TopologyNode | undefined)[] {
  const [a, b] = endpoints;
  const ends = [nodeById.get(a?.id ?? ''), nodeById.get(b?.id ?? '')];
  if (a && b) return ends;
  // If an end is unknown, other fields of the cable may still name the objects that it connects.
  const named = [popId, muffeAId, muffeBId, kvzId].flatMap((id) => nodeById.get(id ?? '') ?? []);
  return named.length >= 2 ? named : ends;
}
