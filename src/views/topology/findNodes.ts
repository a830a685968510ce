import { toSearchText } from '../../core/display/toSearchText.ts';
import type { TopologyNode } from './TopologyModel.ts';

const MOST_HITS = 8;

/**
 * Returns the first nodes that have the text in their name or address. Those with exactly this name come first, since
 * Enter opens the first node. A closure's name may be typed without its manhole: "M1" for "S1 · M1".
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
  const isNamed = ({ label }: Node) => ` · ${toSearchText(label).trim()}`.endsWith(` · ${wanted}`);
  return [...hits.filter(isNamed), ...hits.filter((node) => !isNamed(node))].slice(0, MOST_HITS);
}
