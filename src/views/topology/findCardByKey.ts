import type { TopologyLayout, TopologyLayoutNode } from './TopologyModel.ts';

/**
 * Returns the card to which a key moves the focus. The up and down keys follow the order of the nodes. The left key
 * follows a cable towards the POP, the right key one away from the POP.
 */
export function findCardByKey(
  key: string,
  fromId: string | undefined,
  nodes: readonly TopologyLayoutNode[],
  { parentMap, childrenMap }: Pick<TopologyLayout, 'parentMap' | 'childrenMap'>,
): TopologyLayoutNode | undefined {
  const index = nodes.findIndex(({ id }) => id === fromId);
  const from = nodes[index];
  if (!from) return undefined;
  const firstOf = (ids: readonly string[] = []) => nodes.find(({ id }) => ids.includes(id));
  switch (key) {
    case 'ArrowUp':
      return nodes[index - 1];
    case 'ArrowDown':
      return nodes[index + 1];
    case 'ArrowLeft':
      return firstOf(parentMap.get(from.id));
    case 'ArrowRight':
      return firstOf(childrenMap.get(from.id));
    case 'Home':
      return nodes[0];
    case 'End':
      return nodes.at(-1);
    default:
      return undefined;
  }
}
