import {
  type FocusEvent,
  type KeyboardEvent,
  useDeferredValue,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { SettledView, TopologyView } from './createTopologyView.ts';
import { findCardByKey } from './findCardByKey.ts';
import { selectDrawn } from './selectDrawn.ts';
import { TopologyEdgesLayer } from './TopologyEdgesLayer.tsx';
import type {
  TopologyHighlightSet,
  TopologyLayout,
  TopologyLayoutEdge,
  TopologyLayoutNode,
} from './TopologyModel.ts';
import { TopologyNodesLayer } from './TopologyNodesLayer.tsx';
import { areaToDraw } from './topologyViewport.ts';
import './canvas.css';

interface Props {
  readonly view: TopologyView;
  readonly layout: TopologyLayout;
  /** The nodes of the layers that are switched on. */
  readonly nodes: readonly TopologyLayoutNode[];
  readonly edges: readonly TopologyLayoutEdge[];
  readonly selectedId: string | null;
  readonly highlight: TopologyHighlightSet;
  readonly hasLabels: boolean;
  readonly projectName: string;
  readonly onSelect: (nodeId: string) => void;
  readonly onClear: () => void;
}

/** The drawing of the network. The user can move and zoom it. */
export function TopologyCanvas(props: Props) {
  const { t } = useTexts();
  if (props.layout.nodes.length === 0) return <EmptyState title={t('topologyCad.emptyProject')} />;
  return <MovableDrawing {...props} />;
}

function MovableDrawing({ view: { stage }, onClear, ...content }: Props) {
  const canvas = useRef<HTMLDivElement>(null);
  const drawing = useRef<HTMLDivElement>(null);
  const [latest, setLatest] = useState(stage.settled);
  // Deferred, so that rendering doesn't delay the next movement. Only the first view is rendered immediately.
  const settled = useDeferredValue(latest) ?? latest;
  const clear = useEffectEvent(onClear);
  // Subscribe before `connect` determines the first view, so that no empty canvas is painted before it.
  useLayoutEffect(() => stage.subscribe(() => setLatest(stage.settled())), [stage]);
  useLayoutEffect(() => {
    if (!canvas.current || !drawing.current) return;
    return stage.connect(canvas.current, drawing.current, () => clear());
  }, [stage]);
  const scale = settled?.viewport.scale ?? 1;
  useLayoutEffect(() => stage.hasDrawn(scale), [stage, scale]);

  return (
    <div className="topology-canvas" ref={canvas}>
      <div className="moved" ref={drawing}>
        {settled && <Drawing {...content} settled={settled} onReveal={stage.reveal} />}
      </div>
    </div>
  );
}

/** Below this zoom, only names are large enough to be read. */
const LEAST_SCALE_TO_READ = 0.5;

interface DrawingProps extends Omit<Props, 'view' | 'onClear'> {
  readonly settled: SettledView;
  readonly onReveal: (nodeId: string) => void;
}

/**
 * Renders the part of the drawing around the current view. The Tab key stops once for all cards; arrow keys move
 * the focus between them.
 */
function Drawing({ settled, onReveal, ...props }: DrawingProps) {
  const { layout, nodes, edges, selectedId, highlight, hasLabels, projectName, onSelect } = props;
  const [focusedId, setFocusedId] = useState<string>();
  // Render the visible part first. The area around it, which the next drag may bring into view, is deferred.
  const surroundings = useMemo(() => areaToDraw(settled.viewport, settled.canvas), [settled]);
  const [firstArea] = useState(() => areaToDraw(settled.viewport, settled.canvas, 0));
  const area = useDeferredValue(surroundings, firstArea);
  const drawn = useMemo(
    () => selectDrawn(area, nodes, edges, layout.nodeById, [focusedId, selectedId]),
    [area, nodes, edges, layout, focusedId, selectedId],
  );
  const isOverview = settled.viewport.scale < LEAST_SCALE_TO_READ;
  const hasOrphans = useMemo(() => nodes.some(({ orphan }) => orphan), [nodes]);
  const stopId = [focusedId, selectedId].find((id) => drawn.nodes.some((node) => node.id === id));

  const followFocus = ({ target }: FocusEvent<HTMLElement>) => {
    const id = target.dataset.node;
    if (!id) return;
    setFocusedId(id);
    if (!target.matches(':focus-visible')) return;
    onReveal(id);
    target.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  };
  const followKey = (event: KeyboardEvent<HTMLElement>) => {
    const next = findCardByKey(event.key, focusedId, nodes, layout);
    if (!next) return;
    event.preventDefault();
    flushSync(() => setFocusedId(next.id));
    const card = event.currentTarget.querySelector<HTMLElement>(`[data-node="${CSS.escape(next.id)}"]`);
    card?.focus({ preventScroll: true });
  };

  return (
    <div
      className={isOverview ? 'enlarged from-afar' : 'enlarged'}
      style={{ transform: `scale(${settled.viewport.scale})` }}
    >
      <TopologyEdgesLayer
        area={area}
        scale={settled.viewport.scale}
        edges={drawn.edges}
        orphanZone={hasOrphans ? layout.orphanZone : null}
        width={layout.bounds.width}
        highlighted={selectedId === null ? undefined : highlight.edgeIds}
        hasLabels={hasLabels && !isOverview}
        projectName={projectName}
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: handles the keys of the cards inside */}
      <div onFocus={followFocus} onKeyDown={followKey}>
        <TopologyNodesLayer
          isOverview={isOverview}
          nodes={drawn.nodes}
          stopId={stopId ?? drawn.nodes[0]?.id}
          selectedId={selectedId}
          highlighted={selectedId === null ? undefined : highlight.nodeIds}
          onSelect={onSelect}
        />
      </div>
    </div>
  );
}
