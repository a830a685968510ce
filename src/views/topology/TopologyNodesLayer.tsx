import { memo } from 'react';
import { nameState } from '../../core/display/nameState.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { TopologyLayoutNode } from './TopologyModel.ts';
import { TopologyStatusDot } from './TopologyStatusDot.tsx';
import { topologyFigure, topologyKindWord, truncateText } from './topologyMarks.ts';

interface Props {
  /** Whether the drawing is too small for more than the names. */
  readonly isOverview: boolean;
  readonly nodes: readonly TopologyLayoutNode[];
  /** The only card that the Tab key reaches. */
  readonly stopId: string | undefined;
  readonly selectedId: string | null;
  /** Ids of the nodes that belong to the selected one. Undefined if no node is selected. */
  readonly highlighted: ReadonlySet<string> | undefined;
  readonly onSelect: (nodeId: string) => void;
}

/** The cards of the POPs, closures and cabinets. */
export const TopologyNodesLayer = memo(function TopologyNodesLayer(props: Props) {
  const { isOverview, nodes, stopId, selectedId, highlighted, onSelect } = props;
  useTexts(); // renders the cards again when the language changes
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
      // Only needed if the visible name is cut off: otherwise the card's text starts with the same words.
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

/** Long names get a smaller font, since clipping them in CSS would make moving the drawing several times slower. */
function fontSizeOf(name: string, usual: number): number {
  return Math.min(usual, Math.floor(300 / name.length));
}
