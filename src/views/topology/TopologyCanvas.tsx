import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import type {
  TopologyHighlightSet,
  TopologyLayout,
  TopologyLayoutEdge,
  TopologyLayoutNode,
} from './TopologyModel.ts';
import type { TopologyView } from './useTopologyView.ts';

interface Props {
  readonly view: TopologyView;
  readonly layout: TopologyLayout;
  /** What the layers leave. */
  readonly nodes: readonly TopologyLayoutNode[];
  readonly edges: readonly TopologyLayoutEdge[];
  readonly selectedId: string | null;
  readonly highlight: TopologyHighlightSet;
  readonly hasLabels: boolean;
  readonly projectName: string;
  readonly onSelect: (nodeId: string) => void;
  readonly onClear: () => void;
}

/** The drawing, which one moves and enlarges. */
export function TopologyCanvas(_props: Props) {
  return <ComingScreen />;
}
