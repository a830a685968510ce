import type { EvsPanel, EvsSlot, TopologyNode } from '../TopologyModel.ts';

type Node = Pick<TopologyNode, 'id' | 'kind'>;

/**
 * Selects the EVS to show for a node. For a POP these are its own. For other nodes: those that feed the node,
 * otherwise those of the POP that it is connected to, otherwise all.
 */
export function offerPanels(
  node: Node,
  panels: readonly EvsPanel[],
  pathToPopIds: readonly string[],
): readonly EvsPanel[] {
  const panelsOf = (popId: string) => panels.filter((panel) => panel.popId === popId);
  if (node.kind === 'POP') return panelsOf(node.id);

  const feeding = panels.filter(({ slots }) => slots.some((slot) => isFeeding(slot, node)));
  if (feeding.length > 0) return feeding;
  const ofChain = pathToPopIds.map(panelsOf).find(({ length }) => length > 0);
  return ofChain ?? panels;
}

/** Whether a splice at the position feeds the node. */
export function isFeeding({ assignments }: Pick<EvsSlot, 'assignments'>, { id, kind }: Node): boolean {
  return kind !== 'POP' && assignments.some(({ relatedNodeIds }) => relatedNodeIds.includes(id));
}
