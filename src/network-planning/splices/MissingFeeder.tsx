import { useQuery } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningCableSelect } from '../PlanningCableSelect.tsx';
import { pointListQuery } from '../planningKinds.ts';
import { listFeeders } from './muffePlanState.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';

/** Shown if a cabinet or closure has been selected, but no cable that leads there. The user selects or adds one. */
export function MissingFeeder({ projectId, muffeId, workspace, planning, onAsk }: MuffePlanningProps) {
  const { t } = useTexts();
  const { draft, openPlace } = planning;
  const { data: points } = useQuery(pointListQuery(projectId, draft.targetKind));
  const feeders = listFeeders(workspace.cables, draft);
  return (
    <div className="missing-feeder">
      <b>{points?.find(({ id }) => id === draft.farPoint)?.label}</b>
      {feeders.length > 0 ? (
        <PlanningCableSelect
          cables={feeders}
          known={workspace.cables}
          hereId={muffeId}
          value=""
          onChange={(feeder) => openPlace({ feeder })}
        />
      ) : (
        draft.targetKind === 'kvz' && <p>{t('simplePlanning.physicalRequired')}</p>
      )}
      <button type="button" className="primary" onClick={() => onAsk('feeder')}>
        <Plus size={20} aria-hidden />
        {t('simplePlanning.addCable')}
      </button>
    </div>
  );
}
