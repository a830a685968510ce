import { toSearchText } from '../../core/display/toSearchText.ts';
import type { TopologyNode } from './TopologyModel.ts';

const MOST_HITS = 8;

/**
 * Returns the first nodes that have the text in their name or address. Those with exactly this name come first, since
 * Enter opens the first node.
 */
export function findNodes<Node extends Pick<TopologyNode, 'label' | 'address'>>(
  nodes: readonly Node[],
  text: string,
): readonly Node[] {
  const wanted = toSearchText(text).trim();
  if (wanted === '') return [];
  const hits = nodes.filter(({ label, address }) =>
    [label, address].some((part) => toSearchText(part).includes(wanted)),
  );
  const isNamed = ({ label }: Node) => toSearchText(label).trim() === wanted;
  return [...hits.filter(isNamed), ...hits.filter((node) => !isNamed(node))].slice(0, MOST_HITS);
}
