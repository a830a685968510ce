import type { ListedProposal } from '../../core/contracts/documentPlanning.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useCableNames } from '../../editing/cables/useCableNames.ts';
import { DecisionButton } from '../../editing/reason/DecisionButton.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameKind, nameOwner, nameProposedTube } from './names.ts';
import { PlanSources } from './PlanSources.tsx';

interface Props {
  readonly projectId: string;
  readonly proposal: ListedProposal;
  /** Undefined if the proposal has left the list and its new state is unknown. */
  readonly state: ListedProposal['state'] | undefined;
  /**
   * Whether the proposal could be decided when the list was opened. Its buttons are shown even if it is decided by
   * now, so that nothing moves.
   */
  readonly isWorked: boolean;
  /** The checkbox of a proposal that can be accepted together with others. */
  readonly tick: { readonly isSet: boolean; readonly onChange: () => void } | undefined;
  readonly isBusy: boolean;
  readonly reason: Reason;
  readonly onReview: () => void;
  readonly onDecide: (action: 'REJECT' | 'SUPERSEDE') => void;
  readonly onSiteReview: () => void;
}

const looks = { PROPOSED: 'active', REVIEW: 'active', CONFLICT: 'blocked' } as const;

/** A proposed splice or reserve, with the buttons to decide about it. */
export function PlanningProposalCard(props: Props) {
  const { projectId, proposal, state, isWorked, tick, isBusy, reason, onReview, onDecide, onSiteReview } =
    props;
  const { t } = useTexts();
  const { id, proposalKind, reviewCategory, plan, planningContext, sourceTube, targetTube } = proposal;
  const tubes = targetTube ? [sourceTube, targetTube] : [sourceTube];
  const nameCable = useCableNames(
    projectId,
    tubes.map(({ connection }) => connection),
  );
  const source = nameProposedTube(sourceTube, 'hk', nameCable);
  const isOpen = state === 'OPEN';
  const isDue = isOpen && plan.status === 'DRAFT';
  const waiting = { reason, disabled: isBusy || !isDue };
  const isConflict = isOpen && reviewCategory === 'CONFLICT';
  const plannedEvs = planningContext?.plannedEvsNumber;
  const ownerPath = plan.pop
    ? objectPath(projectId, 'Pop', plan.pop.id)
    : objectPath(projectId, 'Muffe', plan.muffe?.id ?? '');
  return (
    <li className="panel" data-conflict={isConflict}>
      <div className="heading">
        {tick ? (
          <label>
            <input
              type="checkbox"
              checked={tick.isSet}
              aria-label={`${t('projectAudit.selectProposal')}: ${source}`}
              onChange={tick.onChange}
            />
            <h3>{nameOwner(plan)}</h3>
          </label>
        ) : (
          <h3>{nameOwner(plan)}</h3>
        )}
        {state && (
          <StatusBadge
            status={isOpen ? (looks[reviewCategory] ?? '') : state === 'RESOLVED' ? 'completed' : ''}
            label={t(`planning.status.${isOpen ? reviewCategory : state}`)}
          />
        )}
      </div>
      <p className="tubes">
        <b>{source}</b>
        <span>{targetTube ? `→ ${nameProposedTube(targetTube, 'bd', nameCable)}` : nameEvs(proposal)}</span>
      </p>
      <p className="soft">
        {nameKind(proposalKind)}
        {plannedEvs != null && ` · ${t('planning.plannedEvs', { number: plannedEvs })}`}
      </p>
      {isConflict && <p className="field-error">{t('planning.conflictHint')}</p>}
      {planningContext?.reserveContinuityRequired && <p>{t('planning.continuityHint')}</p>}
      {isWorked && (
        <fieldset className="actions" aria-label={source}>
          <RunButton disabled={isBusy || !isDue} onClick={onReview}>
            {t('planning.review')}
          </RunButton>
          <DecisionButton {...waiting} onClick={() => onDecide('REJECT')}>
            {t('reference.reject')}
          </DecisionButton>
          <DecisionButton {...waiting} onClick={() => onDecide('SUPERSEDE')}>
            {t('planning.supersede')}
          </DecisionButton>
          <DecisionButton {...waiting} onClick={onSiteReview}>
            {t('projectAudit.siteReview')}
          </DecisionButton>
        </fieldset>
      )}
      <PlanSources projectId={projectId} kind="SpliceProposal" id={id} ownerPath={ownerPath} />
    </li>
  );
}

function nameEvs({ evsNumber }: ListedProposal): string {
  return evsNumber == null ? '' : `→ EVS ${evsNumber}`;
}
