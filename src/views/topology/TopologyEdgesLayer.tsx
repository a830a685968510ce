import { memo } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { useEmptyText } from '../PartialProjectContext.ts';
import type { TopologyLayout, TopologyLayoutEdge } from './TopologyModel.ts';
import { topologyCableText, topologyEdgeColor } from './topologyMarks.ts';
import type { Area } from './topologyViewport.ts';

declare module 'react' {
  interface CSSProperties {
    /** Length in the drawing that takes one pixel on the screen, whatever the zoom. */
    '--seen-pixel'?: string;
  }
}

interface Props {
  readonly area: Area;
  readonly scale: number;
  readonly edges: readonly TopologyLayoutEdge[];
  readonly orphanZone: TopologyLayout['orphanZone'];
  /** Width of the whole drawing. */
  readonly width: number;
  /** Ids of the cables that belong to the selected node. Undefined if no node is selected. */
  readonly highlighted: ReadonlySet<string> | undefined;
  readonly hasLabels: boolean;
  readonly projectName: string;
}

/** The cables with their texts, and the background of the nodes without cables. */
export const TopologyEdgesLayer = memo(function TopologyEdgesLayer(props: Props) {
  const { area, scale, edges, orphanZone, width, highlighted, hasLabels, projectName } = props;
  const { t } = useTexts();
  const orphanZoneTitle = useEmptyText('topologyCad.orphanZoneTitle', 'topologyCad.orphanZoneLoaded');
  const size = { width: area.right - area.left, height: area.bottom - area.top };
  const way = edges.filter(({ id }) => highlighted?.has(id));
  const others = highlighted ? edges.filter(({ id }) => !highlighted.has(id)) : edges;
  return (
    <svg
      role="img"
      aria-label={t('topologyCad.canvasAriaLabel', { name: projectName })}
      {...size}
      viewBox={`${area.left} ${area.top} ${size.width} ${size.height}`}
      style={{ left: area.left, top: area.top, '--seen-pixel': `${1 / scale}px` }}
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
      {/* Faded as a group: if each cable were transparent, crossings would stand out. */}
      <g className={highlighted && 'faded'}>
        <Cables edges={others} hasLabels={hasLabels} />
      </g>
      <g className="way">
        <Cables edges={way} hasLabels={hasLabels} />
      </g>
    </svg>
  );
});

function Cables({ edges, hasLabels }: Pick<Props, 'edges' | 'hasLabels'>) {
  return (
    <>
      {edges.map((edge) => (
        <CableLine key={edge.id} edge={edge} />
      ))}
      {hasLabels && edges.map((edge) => <CableText key={edge.id} edge={edge} />)}
    </>
  );
}

interface CableProps {
  readonly edge: TopologyLayoutEdge;
}

const CableLine = memo(function CableLine({ edge }: CableProps) {
  return (
    <path
      d={edge.path}
      className={edge.isLoop ? 'cable loop' : 'cable'}
      style={{ stroke: topologyEdgeColor(edge) }}
    />
  );
});

/** Longer texts are compressed to fit into the widest box. */
const MOST_CHARACTERS = 29;

const CableText = memo(function CableText({ edge }: CableProps) {
  const text = topologyCableText(edge);
  if (!text) return null;
  const { labelX: x, labelY: y, isLoop } = edge;
  const width = Math.min(192, 6.8 * text.length + 20);
  return (
    <g className={isLoop ? 'cable-text loop' : 'cable-text'}>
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
