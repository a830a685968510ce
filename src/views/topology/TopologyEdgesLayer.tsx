import { memo } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { useEmptyText } from '../PartialProjectContext.ts';
import type { TopologyLayout, TopologyLayoutEdge } from './TopologyModel.ts';
import { topologyCableText, topologyEdgeColor } from './topologyMarks.ts';
import type { Area } from './topologyViewport.ts';

interface Props {
  readonly area: Area;
  readonly edges: readonly TopologyLayoutEdge[];
  readonly orphanZone: TopologyLayout['orphanZone'];
  /** Of the whole drawing. */
  readonly width: number;
  /** What belongs to the selected node, while there is one. */
  readonly highlighted: ReadonlySet<string> | undefined;
  readonly hasLabels: boolean;
  readonly projectName: string;
}

/** The cables with their texts, and the ground of the nodes without one. */
export const TopologyEdgesLayer = memo(function TopologyEdgesLayer(props: Props) {
  const { area, edges, orphanZone, width, highlighted, hasLabels, projectName } = props;
  const { t } = useTexts();
  const orphanZoneTitle = useEmptyText('topologyCad.orphanZoneTitle', 'topologyCad.orphanZoneLoaded');
  const size = { width: area.right - area.left, height: area.bottom - area.top };
  const emphasisOf = ({ id }: TopologyLayoutEdge) =>
    highlighted && (highlighted.has(id) ? 'strong' : 'faint');
  return (
    <svg
      role="img"
      aria-label={t('topologyCad.canvasAriaLabel', { name: projectName })}
      {...size}
      viewBox={`${area.left} ${area.top} ${size.width} ${size.height}`}
      style={{ left: area.left, top: area.top }}
    >
      {orphanZone && (
        <g className="orphan-zone">
          <rect
            x={28}
            y={orphanZone.y}
            width={Math.max(540, width - 56)}
            height={orphanZone.height}
            rx={16}
          />
          <text x={46} y={orphanZone.y + 26}>
            {t(orphanZoneTitle)}
          </text>
        </g>
      )}
      {edges.map((edge) => (
        <CableLine key={edge.id} edge={edge} emphasis={emphasisOf(edge)} />
      ))}
      {hasLabels &&
        edges.map((edge) => <CableText key={edge.id} edge={edge} isFaint={emphasisOf(edge) === 'faint'} />)}
    </svg>
  );
});

interface LineProps {
  readonly edge: TopologyLayoutEdge;
  readonly emphasis: 'strong' | 'faint' | undefined;
}

const CableLine = memo(function CableLine({ edge, emphasis }: LineProps) {
  const usualWidth = edge.isLoop ? 2.5 : 2.25;
  return (
    <path
      d={edge.path}
      className={emphasis === 'faint' ? 'cable faint' : 'cable'}
      style={{ stroke: topologyEdgeColor(edge) }}
      strokeWidth={emphasis === 'strong' ? 4 : usualWidth}
      strokeDasharray={edge.isLoop ? '7 5' : undefined}
    />
  );
});

interface TextProps {
  readonly edge: TopologyLayoutEdge;
  readonly isFaint: boolean;
}

/** About what the longest text takes that fits into the widest box. */
const MOST_CHARACTERS = 29;

const CableText = memo(function CableText({ edge, isFaint }: TextProps) {
  const text = topologyCableText(edge);
  if (!text) return null;
  const { labelX: x, labelY: y, isLoop } = edge;
  const width = Math.min(192, 6.8 * text.length + 20);
  const classNames = ['cable-text', isLoop && 'loop', isFaint && 'faint'];
  return (
    <g className={classNames.filter(Boolean).join(' ')}>
      <rect x={x - width / 2} y={y - 11} width={width} height={20} rx={6} />
      <text
        x={x}
        y={y + 3}
        {...(text.length > MOST_CHARACTERS && { textLength: width - 12, lengthAdjust: 'spacingAndGlyphs' })}
      >
        {text}
      </text>
    </g>
  );
});
