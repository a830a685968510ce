import type { TopologyBranch, TopologyItem } from '../../src/core/contracts/recognition.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { plainName } from './isSameObject.ts';
import { groupByOwner, listTerminations } from './topologyProblems.ts';

/**
 * Builds a tree of the objects. Closures are below their manhole, EVS below their POP, cables below an object where
 * they end, and cabinets below a cable that reaches them. Objects without a parent are roots.
 */
export function makeTree(topology: readonly TopologyItem[]): TopologyBranch[] {
  // Cable ends have no branch of their own, since a cable's place in the tree shows them.
  const nodes = topology.flatMap(({ id, key, kind, fields }) =>
    kind && kind !== 'CableEnd' ? { id, key, kind, fields } : [],
  );
  const nodesByName = groupBy(nodes, ({ kind, fields }) =>
    nameKey(kind, fields.designation ?? fields.number),
  );
  const terminations = listTerminations(topology);
  const endsByOwner = groupByOwner(terminations);
  const endsByCable = groupBy(terminations, ({ sourceSegmentKey }) => sourceSegmentKey);
  const parentOf = ({ key, kind, fields }: (typeof nodes)[number]): string | undefined => {
    const named = (wanted: string, name: unknown) => nodesByName.get(nameKey(wanted, name))?.[0]?.key;
    switch (kind) {
      case 'Muffe':
        return named('Schacht', fields.schachtNumber);
      case 'Evs':
        return named('Pop', fields.popDesignation);
      case 'CableSegment':
        return endsByCable.get(key)?.find(({ ownerKey, ownerType }) => ownerKey && ownerType !== 'KVZ')
          ?.ownerKey;
      case 'Kvz':
        return endsByOwner.get(key)?.[0]?.sourceSegmentKey;
      default:
        return undefined;
    }
  };
  const children = groupBy(nodes, parentOf);
  const below = (parentKey: string | undefined): TopologyBranch[] =>
    (children.get(parentKey) ?? []).map((node) => ({ ...node, children: below(node.key) }));
  return below(undefined);
}

function nameKey(kind: unknown, name: unknown): string {
  return `${kind} ${plainName(name)}`;
}
