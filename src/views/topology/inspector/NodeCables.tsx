import { useMemo } from 'react';
import { formatMetres } from '../../../core/display/formatMetres.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { useEmptyText } from '../../PartialProjectContext.ts';
import type { TopologyLayoutEdge, TopologyLayoutNode } from '../TopologyModel.ts';
import { listNodeCables, type NodeCable } from './listNodeCables.ts';

interface Props {
  readonly nodeId: string;
  readonly nodeById: ReadonlyMap<string, TopologyLayoutNode>;
  readonly edges: readonly TopologyLayoutEdge[];
  readonly onSelectNode: (nodeId: string) => void;
}

/** Lists the cables at a node, with a button for the node at the other end of each. */
export function NodeCables({ nodeId, nodeById, edges, onSelectNode }: Props) {
  const { t } = useTexts();
  const emptyText = useEmptyText('topologyCad.cablesEmpty');
  const { incoming, outgoing } = useMemo(() => listNodeCables(nodeId, edges), [nodeId, edges]);
  const nameOf = (id: string) => nodeById.get(id)?.label ?? '';
  if (incoming.length + outgoing.length === 0) return <p className="soft">{t(emptyText)}</p>;
  return (
    <>
      <CableGroup title={t('topologyCad.incomingCables')} cables={incoming} onSelectNode={onSelectNode}>
        {({ peerId }) => t('topologyCad.fromPeer', { peer: nameOf(peerId) })}
      </CableGroup>
      <CableGroup
        title={t('topologyCad.outgoingCables')}
        cables={outgoing}
        onSelectNode={onSelectNode}
        hasMarkers
      >
        {({ peerId }) => t('topologyCad.toPeer', { peer: nameOf(peerId) })}
      </CableGroup>
    </>
  );
}

interface GroupProps {
  readonly title: string;
  readonly cables: readonly NodeCable[];
  readonly hasMarkers?: boolean;
  readonly onSelectNode: (nodeId: string) => void;
  /** Returns the text of the button for the node at the other end. */
  readonly children: (cable: NodeCable) => string;
}

function CableGroup({ title, cables, hasMarkers = false, onSelectNode, children: namePeer }: GroupProps) {
  if (cables.length === 0) return null;
  return (
    <div>
      <h3>{title}</h3>
      <ul className="rows node-cables">
        {cables.map((cable) => (
          <li key={cable.edge.id}>
            <CableFacts edge={cable.edge} hasMarkers={hasMarkers} />
            <button type="button" onClick={() => onSelectNode(cable.peerId)}>
              {namePeer(cable)}
            </button>
          </li>
        ))}
      </ul>
    </div>
  );
}

function CableFacts({
  edge,
  hasMarkers,
}: {
  readonly edge: TopologyLayoutEdge;
  readonly hasMarkers: boolean;
}) {
  const { t } = useTexts();
  const { label, rezizCount, lengthMeters, isLoop, isTransit, markers } = edge;
  const figures = [
    rezizCount === null ? '' : `${rezizCount}F`,
    lengthMeters ? formatMetres(lengthMeters) : '',
  ];
  const readings = markers
    .filter(({ marker }) => marker !== null && marker !== '')
    .map(({ side, marker }) => `${side}: ${formatMetres(marker)}`);
  return (
    <div className="grow">
      <b>{label}</b>
      <small>{figures.filter(Boolean).join(' · ')}</small>
      {isLoop && <span className="badge">Kabel-Loop</span>}
      {isTransit && <span className="badge">{t('muffeSplice.transitBadge')}</span>}
      {hasMarkers && readings.length > 0 && <small className="markers">{readings.join(' · ')}</small>}
    </div>
  );
}
