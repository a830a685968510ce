import { useQuery } from '@tanstack/react-query';
import type { TechnicalChange } from '../../../core/contracts/technicalChanges.ts';
import { QueryState } from '../../../core/ui/QueryState.tsx';
import { StatusBadge } from '../../../core/ui/StatusBadge.tsx';
import { BackLink } from '../../../editing/BackLink.tsx';
import { useProjectCables } from '../../../editing/cables/useProjectCables.ts';
import { useHeldWhileDirty } from '../../../editing/forms/useHeldWhileDirty.ts';
import { useShownRecord } from '../../../editing/useShownRecord.ts';
import { technicalChangeQuery } from '../../../splice-plans/technicalChangeQueries.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { PlanLinks } from '../../PlanLinks.tsx';
import { ChangeDecision } from './ChangeDecision.tsx';
import { changeAddress } from './changeAddress.ts';
import { nameChangedCable } from './nameChangedCable.ts';

interface Props {
  readonly projectId: string;
  readonly changeId: string;
  /** All changes of the project, as far as they have loaded. */
  readonly changes: readonly TechnicalChange[];
}

const badgeOf = {
  DRAFT: 'IN_PROGRESS',
  APPLIED: 'COMPLETED',
  CANCELLED: 'CANCELLED',
} as const satisfies Record<TechnicalChange['state'], string>;

/** One technical change: its reason, its drafts, and the decision to apply or cancel it. */
export function ChangeDetail({ projectId, changeId, changes }: Props) {
  const { t } = useTexts();
  const query = useQuery(technicalChangeQuery(projectId, changeId));
  const change = useShownRecord(query);
  const cables = useProjectCables(projectId, change !== undefined);
  // If a colleague decides first, the reason and the error of the refused decision stay.
  const isUndecided = useHeldWhileDirty(change?.state === 'DRAFT', changeId);
  return (
    <section className="change-detail">
      <div className="to-list">
        <BackLink to={changeAddress(projectId)} label="stage322.technicalChanges" />
      </div>
      {change && (
        <div className="panel">
          <div className="heading">
            <h2>{t(`stage322.modes.${change.mode}`)}</h2>
            <StatusBadge
              status={badgeOf[change.state] ?? change.state}
              label={t(`stage322.changeStates.${change.state}`)}
            />
          </div>
          <p>
            <b>{nameChangedCable(change, [change, ...changes], cables)}</b>
          </p>
          <p className="written">{change.reason}</p>
          <PlanLinks
            projectId={projectId}
            plans={change.plans}
            describe={({ status }) => t(`reziz.planStatuses.${status}`)}
          />
          {isUndecided && <ChangeDecision projectId={projectId} change={change} />}
        </div>
      )}
      <QueryState query={query} />
    </section>
  );
}
