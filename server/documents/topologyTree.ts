import type { TopologyBranch, TopologyItem } from '../../src/core/contracts/recognition.ts';
import { isSameName } from './isSameObject.ts';
import { listTerminations } from './topologyProblems.ts';

/**
 * The objects below one another: closures in their manholes, EVS in their POP, cables where they begin, cabinets at
 * their end. What isn't connected by the document has a tree of its own.
 */
export function makeTree(topology: readonly TopologyItem[]): TopologyBranch[] {
  // The end of a cable shows by where that hangs.
  const nodes = topology.flatMap(({ id, key, kind, fields }) =>
    kind && kind !== 'CableEnd' ? { id, key, kind, fields } : [],
  );
  const terminations = listTerminations(topology);
  const parentOf = ({ key, kind, fields }: (typeof nodes)[number]): string | undefined => {
    const named = (wanted: string, name: unknown) =>
      nodes.find(
        (node) => node.kind === wanted && isSameName(node.fields.designation ?? node.fields.number, name),
      )?.key;
    switch (kind) {
      case 'Muffe':
        return named('Schacht', fields.schachtNumber);
      case 'Evs':
        return named('Pop', fields.popDesignation);
      case 'CableSegment':
        return terminations.find(
          ({ sourceSegmentKey, ownerKey, ownerType }) =>
            sourceSegmentKey === key && ownerKey && ownerType !== 'KVZ',
        )?.ownerKey;
      case 'Kvz':
        return terminations.find(({ ownerKey }) => ownerKey === key)?.sourceSegmentKey;
      default:
        return undefined;
    }
  };
  const parents = new Map(nodes.map((node) => [node, parentOf(node)]));
  const below = (parentKey: string | undefined): TopologyBranch[] =>
    nodes
      .filter((node) => parents.get(node) === parentKey)
      .map((node) => ({ ...node, children: below(node.key) }));
  return below(undefined);
}
