import { memo } from 'react';
import { nameState } from '../../core/display/nameState.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { TopologyLayoutNode } from './TopologyModel.ts';
import { TopologyStatusDot } from './TopologyStatusDot.tsx';
import { topologyFigure, topologyKindWord, truncateText } from './topologyMarks.ts';

interface Props {
  /** Too small for more than the names. */
  readonly isOverview: boolean;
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
  const { isOverview, nodes, stopId, selectedId, highlighted, onSelect } = props;
  useTexts(); // so that another language renames it
  const emphasisOf = (id: string) => {
    if (id === selectedId) return 'selected';
    return highlighted && (highlighted.has(id) ? 'strong' : 'faint');
  };
  return nodes.map((node) => (
    <NodeCard
      key={node.id}
      node={node}
      statusText={nameState(node.rawStatus)}
      isOverview={isOverview}
      isStop={node.id === stopId}
      emphasis={emphasisOf(node.id)}
      onSelect={onSelect}
    />
  ));
});

interface CardProps {
  readonly node: TopologyLayoutNode;
  readonly statusText: string;
  readonly isOverview: boolean;
  readonly isStop: boolean;
  readonly emphasis: 'selected' | 'strong' | 'faint' | undefined;
  readonly onSelect: (nodeId: string) => void;
}

const NodeCard = memo(function NodeCard(props: CardProps) {
  const { node, statusText, isOverview, isStop, emphasis, onSelect } = props;
  const { id, kind, label, address, subtitle, status, x, y, width, height } = node;
  const kindWord = topologyKindWord(node);
  const place = address || subtitle;
  const figure = topologyFigure(node);
  const name = truncateText(label, 22);
  return (
    <button
      type="button"
      className={`topology-card ${kind.toLowerCase()} ${emphasis ?? ''} ${isOverview ? 'overview' : ''}`}
      style={{ left: x, top: y, width, height }}
      data-node={id}
      tabIndex={isStop ? 0 : -1}
      // Its first words say it, unless they are cut off.
      aria-label={name === label ? undefined : `${kindWord} ${label}`}
      aria-current={emphasis === 'selected' || undefined}
      title={[label, place, figure, statusText].filter(Boolean).join(' · ')}
      onClick={() => onSelect(id)}
    >
      <span className="kind">{kindWord}</span>
      <TopologyStatusDot status={status} />
      <span className="name" style={{ fontSize: fontSizeOf(name, isOverview ? 36 : 16) }}>
        {name}
      </span>
      {!isOverview && (
        <>
          <span className="place" aria-hidden>
            {truncateText(place || '—', 22)}
          </span>
          <span className="figure" aria-hidden>
            {figure}
          </span>
        </>
      )}
    </button>
  );
});

/** Long names are set smaller: cutting them off would make a moving drawing several times slower. */
function fontSizeOf(name: string, usual: number): number {
  return Math.min(usual, Math.floor(300 / name.length));
}
