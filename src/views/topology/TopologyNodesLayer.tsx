import { memo } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import type { TopologyLayoutNode } from './TopologyModel.ts';
import { TopologyStatusDot } from './TopologyStatusDot.tsx';
import { topologyFigure, topologyKindWord, truncateText } from './topologyMarks.ts';

interface Props {
  readonly nodes: readonly TopologyLayoutNode[];
  /** The card at which the Tab key stops. */
  readonly stopId: string | undefined;
  readonly selectedId: string | null;
  /** What belongs to the selected node, while there is one. */
  readonly highlighted: ReadonlySet<string> | undefined;
  readonly onSelect: (nodeId: string) => void;
}

/** The cards of POPs, closures and cabinets. */
export const TopologyNodesLayer = memo(function TopologyNodesLayer(props: Props) {
  const { nodes, stopId, selectedId, highlighted, onSelect } = props;
  const emphasisOf = (id: string) => {
    if (id === selectedId) return 'selected';
    return highlighted && (highlighted.has(id) ? 'strong' : 'faint');
  };
  return nodes.map((node) => (
    <NodeCard
      key={node.id}
      node={node}
      isStop={node.id === stopId}
      emphasis={emphasisOf(node.id)}
      onSelect={onSelect}
    />
  ));
});

interface CardProps {
  readonly node: TopologyLayoutNode;
  readonly isStop: boolean;
  readonly emphasis: 'selected' | 'strong' | 'faint' | undefined;
  readonly onSelect: (nodeId: string) => void;
}

const NodeCard = memo(function NodeCard({ node, isStop, emphasis, onSelect }: CardProps) {
  const { t } = useTexts();
  const { id, kind, label, address, subtitle, status, x, y, width, height } = node;
  const kindWord = topologyKindWord(node);
  const place = address || subtitle;
  const figure = topologyFigure(node);
  return (
    <button
      type="button"
      className={`topology-card ${kind.toLowerCase()} ${emphasis ?? ''}`}
      style={{ left: x, top: y, width, height }}
      data-node={id}
      tabIndex={isStop ? 0 : -1}
      aria-label={`${kindWord} ${label}`}
      aria-current={emphasis === 'selected' || undefined}
      title={[label, place, figure, t(`topologyCad.status.${status}`)].filter(Boolean).join(' · ')}
      onClick={() => onSelect(id)}
    >
      <span className="kind">{kindWord}</span>
      <TopologyStatusDot status={status} />
      <span className="name">{truncateText(label, 22)}</span>
      <span className="place">{truncateText(place || '—', 22)}</span>
      <span className="figure">{figure}</span>
    </button>
  );
});
