import type { EvsPanel, EvsSlot, TopologyNode } from '../TopologyModel.ts';

type Node = Pick<TopologyNode, 'id' | 'kind'>;

/**
 * The EVS that concern a node: a POP's own, else those that feed the node, else those of the POP at the top of its
 * chain, else all.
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

/** Whether what is spliced on a position leads to the node. */
export function isFeeding({ assignments }: Pick<EvsSlot, 'assignments'>, { id, kind }: Node): boolean {
  return kind !== 'POP' && assignments.some(({ relatedNodeIds }) => relatedNodeIds.includes(id));
}
