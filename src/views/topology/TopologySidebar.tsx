/*
 * Shows a checkbox for each layer of the drawing and, below, the nodes grouped by kind. Layers and
 * selection are not kept here: a click calls onLayers, onChoose or onClose, and the parent passes
 * the result back as props. The groups are formed without regard to the layers, so nodes of a
 * layer that is switched off are still listed.
 */
import { X } from 'lucide-react';
import { memo } from 'react';
import { useInfiniteScroll } from '../../core/ui/useInfiniteScroll.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { TopologyLayoutNode } from './TopologyModel.ts';
import { TopologyStatusDot } from './TopologyStatusDot.tsx';
import { layerOfKind, type TopologyLayers } from './topologyLayers.ts';

const kinds = ['POP', 'MUFFE', 'KVZ'] as const;

interface Props {
  readonly nodes: readonly TopologyLayoutNode[];
  readonly layers: TopologyLayers;
  readonly selectedId: string | null;
  readonly onLayers: (layers: TopologyLayers) => void;
  readonly onChoose: (nodeId: string) => void;
  readonly onClose: () => void;
}

/** Switches the layers of the drawing, and lists all nodes to choose from. */
export function TopologySidebar({ nodes, layers, selectedId, onLayers, onChoose, onClose }: Props) {
  const { t } = useTexts();
  // The labels layer belongs to no kind of node, so it is added by hand after the others.
  const layerNames = [...kinds.map((kind) => layerOfKind[kind]), 'labels'] as const;
  return (
    <aside className="topology-sidebar panel" aria-label={t('topologyCad.layersHeading')}>
      <div className="heading">
        <h2>{t('topologyCad.layersHeading')}</h2>
        <button type="button" className="icon" aria-label={t('photos.close')} onClick={onClose}>
          <X size={22} aria-hidden />
        </button>
      </div>
      <div>
        {layerNames.map((name) => (
          <label key={name}>
            <input
              type="checkbox"
              checked={layers[name]}
              onChange={(event) => onLayers({ ...layers, [name]: event.target.checked })}
            />
            {t(`topologyCad.layers.${name}`)}
          </label>
        ))}
      </div>
      <TopologyTree nodes={nodes} selectedId={selectedId} onChoose={onChoose} />
    </aside>
  );
}

/** Memoized, since a project can have hundreds of nodes. */
const TopologyTree = memo(function TopologyTree(props: Pick<Props, 'nodes' | 'selectedId' | 'onChoose'>) {
  // Memoizing helps as long as the parent passes the same nodes array and the same onChoose
  // function: switching a layer then leaves the list alone.
  const { nodes, selectedId, onChoose } = props;
  const { t } = useTexts();
  return kinds.map((kind) => {
    // The heading gives the full number of this kind, even while Nodes has rendered just the first
    // part.
    const ofKind = nodes.filter((node) => node.kind === kind);
    return (
      <section key={kind}>
        <h3>{`${t(`topologyCad.layers.${layerOfKind[kind]}`)} (${ofKind.length})`}</h3>
        <Nodes nodes={ofKind} selectedId={selectedId} onChoose={onChoose} />
      </section>
    );
  });
});

/**
 * A component of its own for each kind, since the hook keeps a count: the groups grow
 * independently. The element with watchEnd is there while entries remain. With 120 nodes and a
 * count of 50 it is rendered; once the count reaches 120 it is gone.
 */
function Nodes({ nodes, selectedId, onChoose }: Pick<Props, 'nodes' | 'selectedId' | 'onChoose'>) {
  const [count, watchEnd] = useInfiniteScroll('');
  return (
    <>
      <ul className="topology-tree">
        {nodes.slice(0, count).map(({ id, label, status }) => (
          <li key={id}>
            <button type="button" aria-current={id === selectedId} onClick={() => onChoose(id)}>
              <TopologyStatusDot status={status} />
              {label}
            </button>
          </li>
        ))}
      </ul>
      {count < nodes.length && <div ref={watchEnd} />}
    </>
  );
}
