import { Server, SquareStack, Waypoints, X } from 'lucide-react';
import { nameState } from '../../../core/display/nameState.ts';
import { WorkDelivery } from '../../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import type { TopologyNode, TopologyNodeStatus } from '../TopologyModel.ts';
import { topologyKindWord } from '../topologyMarks.ts';

interface Props {
  readonly projectId: string;
  readonly node: TopologyNode;
  readonly onClose: () => void;
}

const ICONS = { POP: Server, MUFFE: Waypoints, KVZ: SquareStack };
const BADGES: Readonly<Record<TopologyNodeStatus, string>> = {
  COMPLETED: 'completed',
  IN_PROGRESS: 'in_progress',
  ISSUES: 'completed_with_issues',
  NOT_STARTED: '',
};

export function InspectorHead({ projectId, node, onClose }: Props) {
  const { t } = useTexts();
  const { kind, status, rawStatus, label, address } = node;
  const Icon = ICONS[kind];
  return (
    <header>
      <div className="about">
        <p className="eyebrow">
          <Icon size={18} aria-hidden />
          {kind === 'MUFFE' ? t('network.muffe') : topologyKindWord(node)}
          <span className={`badge ${BADGES[status]}`}>{nameState(rawStatus)}</span>
          <WorkDelivery projectId={projectId} objectId={node.id} />
        </p>
        <h2>{label}</h2>
        {address && <p className="soft">{address}</p>}
      </div>
      <button type="button" className="icon" aria-label={t('photos.close')} onClick={onClose}>
        <X size={24} aria-hidden />
      </button>
    </header>
  );
}
