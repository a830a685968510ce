import type { TopologyLayout, TopologyLayoutNode } from './TopologyModel.ts';

/** Up and down go through the drawing in its order, left and right along the cables: to the POP and away from it. */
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
