import { Circle, CircleCheck } from 'lucide-react';
import { Link } from 'react-router';
import { DeliveryBadge } from '../../../offline/ui/DeliveryBadge.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import type { TopologyNode } from '../TopologyModel.ts';
import { nodeChecklistRoute } from './nodeRoutes.ts';

interface Props {
  readonly projectId: string;
  readonly node: TopologyNode;
}

/** Shows the state of a node's checklist. Items can only be checked on the object's own page. */
export function NodeChecklist({ projectId, node }: Props) {
  const { t, tFirst } = useTexts();
  return (
    <>
      {node.checklist.length === 0 ? (
        <p className="soft">{t('topologyCad.checklistEmpty')}</p>
      ) : (
        <ul className="rows">
          {node.checklist.map(({ code, labelKey, labelFallback, completed, pending }) => (
            <li key={code}>
              {completed ? (
                <CircleCheck size={24} className="done" aria-hidden />
              ) : (
                <Circle size={24} aria-hidden />
              )}
              <span className="grow">
                {tFirst([labelKey]) ?? labelFallback}
                <span className="read-out">
                  {` · ${t(completed ? 'remaining.completed' : 'muffePlan.stateRemaining')}`}
                </span>
              </span>
              {pending && <DeliveryBadge delivery="waiting">{t('compactWork.pending')}</DeliveryBadge>}
            </li>
          ))}
        </ul>
      )}
      <div className="actions">
        <Link className="button" to={nodeChecklistRoute(projectId, node)}>
          {t('topologyCad.goToChecklist')}
        </Link>
      </div>
    </>
  );
}
