import { z } from 'zod';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { TopologyItem } from '../../src/core/contracts/recognition.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';

/** The fields of an item, as changed by the reviewer's decision. */
export function settledFields({ fields, decision }: TopologyItem): FieldValues {
  return decision?.fields ?? fields;
}

/** Whether an item has the given problem, considering the ends of all cables. */
export function hasProblem(
  item: TopologyItem,
  problem: string,
  endsByOwner: ReadonlyMap<unknown, readonly Termination[]>,
): boolean {
  const cablesAt = () => endsByOwner.get(item.key)?.length ?? 0;
  switch (problem) {
    case 'CABLE_END_UNKNOWN':
      return item.type === 'CABLE_TERMINATION' && item.status !== 'REJECTED' && !settledFields(item).ownerKey;
    case 'KVZ_WITHOUT_CABLE':
      return item.kind === 'Kvz' && cablesAt() === 0;
    // A closure with a single cable has nothing to splice it to.
    case 'MUFFE_WITHOUT_CONTEXT':
      return item.kind === 'Muffe' && cablesAt() < 2;
    default:
      return false;
  }
}

const key = z.string().optional();
type Termination = z.infer<typeof Termination>;
const Termination = z.object({
  sourceSegmentKey: key,
  cableEndKey: key,
  /** Missing if it is unknown where the cable ends. */
  ownerKey: key,
  ownerType: key,
});

/** All cable ends that haven't been rejected. */
export function listTerminations(topology: readonly TopologyItem[]): Termination[] {
  return topology
    .filter(({ type, status }) => type === 'CABLE_TERMINATION' && status !== 'REJECTED')
    .map((item) => Termination.parse(settledFields(item)));
}

/** Groups cable ends by the object where they are. */
export function groupByOwner(terminations: readonly Termination[]): Map<string | undefined, Termination[]> {
  return groupBy(terminations, ({ ownerKey }) => ownerKey);
}

export function countTopology(topology: readonly TopologyItem[]) {
  const count = (isMeant: (item: TopologyItem) => boolean) => topology.filter(isMeant).length;
  const terminations = listTerminations(topology);
  const endsByOwner = groupByOwner(terminations);
  const withProblem = (problem: string) => count((item) => hasProblem(item, problem, endsByOwner));
  const inCategory = (category: string) => count((item) => item.category === category);
  return {
    candidateCableSegments: count(({ kind }) => kind === 'CableSegment'),
    documentedCableEnds: terminations.filter(({ ownerKey }) => ownerKey).length,
    cableEndsWithoutOwner: withProblem('CABLE_END_UNKNOWN'),
    kvzWithoutCable: withProblem('KVZ_WITHOUT_CABLE'),
    muffeWithoutContext: withProblem('MUFFE_WITHOUT_CONTEXT'),
    documentedContinuities: count(({ type }) => type === 'CABLE_CONTINUITY'),
    ...{ review: inCategory('REVIEW'), conflict: inCategory('CONFLICT') },
    unresolved: inCategory('UNRECOGNIZED'),
  };
}
