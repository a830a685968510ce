import { toSearchText } from '../../core/display/toSearchText.ts';
import type { TopologyNode } from './TopologyModel.ts';

const MOST_HITS = 8;

/** Returns the first nodes that have the text in their name or address. */
export function findNodes<Node extends Pick<TopologyNode, 'label' | 'address'>>(
  nodes: readonly Node[],
  text: string,
): readonly Node[] {
  const wanted = toSearchText(text).trim();
  if (wanted === '') return [];
  return nodes
    .filter(({ label, address }) => [label, address].some((part) => toSearchText(part).includes(wanted)))
    .slice(0, MOST_HITS);
}
