import type { TopologyHighlightSet, TopologyLayout } from './TopologyModel.ts';

/** What to emphasise while a node is selected. */
export function topologyHighlight(_layout: TopologyLayout, _selectedId: string | null): TopologyHighlightSet {
  return { nodeIds: new Set(), edgeIds: new Set(), pathToPopIds: [] };
}
