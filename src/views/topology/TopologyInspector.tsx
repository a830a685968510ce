import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import type {
  EvsPanel,
  TopologyHighlightSet,
  TopologyLayoutEdge,
  TopologyLayoutNode,
} from './TopologyModel.ts';

interface Props {
  readonly projectId: string;
  readonly node: TopologyLayoutNode;
  readonly nodeById: ReadonlyMap<string, TopologyLayoutNode>;
  readonly edges: readonly TopologyLayoutEdge[];
  readonly highlight: TopologyHighlightSet;
  readonly evsPanels: readonly EvsPanel[];
  /** Selects a node and brings it into the middle. */
  readonly onSelectNode: (nodeId: string) => void;
  readonly onClose: () => void;
}

/** What is known of the selected node. */
export function TopologyInspector(_props: Props) {
  return <ComingScreen />;
}
