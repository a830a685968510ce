import type { TopologyNode } from './TopologyModel.ts';

const MOST_HITS = 8;

/** The first nodes with this text in their name or address. */
export function findNodes<Node extends Pick<TopologyNode, 'label' | 'address'>>(
  nodes: readonly Node[],
  text: string,
): readonly Node[] {
  const wanted = text.trim().toLowerCase();
  if (wanted === '') return [];
  return nodes
    .filter(({ label, address }) => `${label}\n${address}`.toLowerCase().includes(wanted))
    .slice(0, MOST_HITS);
}
