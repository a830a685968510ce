import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { steadyPoll } from '../../core/api/polls.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useManualPlanning } from '../manualPlanning.ts';
import { PlanCableNames } from '../PlanCableNames.tsx';
import { type PlanKindEntry, planQuery } from '../planKinds.ts';
import { useIsDiscarded } from '../useIsDiscarded.ts';
import { useShownAsDraft } from '../useShownAsDraft.ts';
import { ActivePlanTools } from './ActivePlanTools.tsx';
import { DraftWork } from './DraftWork.tsx';
import { PlanSummary } from './PlanSummary.tsx';
import type { PlanParts, SplicePlan } from './planParts.ts';

export interface PlanDetailProps<Plan> {
  readonly kind: PlanKindEntry<Plan>;
  readonly projectId: string;
  readonly planId: string;
  readonly user: Pick<User, 'role'>;
  readonly parts: PlanParts<Plan>;
}

/** The details of one revision: its splices for all users, and the way to its approval for the office. */
export function PlanDetail<Plan extends SplicePlan>(props: PlanDetailProps<Plan>) {
  const { kind, projectId, planId, user, parts } = props;
  const { t } = useTexts();
  const isPlanning = useManualPlanning();
  const query = useQuery({ ...planQuery(kind, projectId, planId), ...steadyPoll });
  const plan = useShownRecord(query);
  const [isDraft, showApproved] = useShownAsDraft(plan);
  const isDiscarded = useIsDiscarded(query);
  const technicalChangeId = query.data?.technicalChangeId;
  const changeLink = technicalChangeId && (
    <Link
      className="work-warning"
      to={`/projects/${projectId}?tab=technicalChanges&change=${technicalChangeId}`}
    >
      {t(isDiscarded ? 'stage322.draftDiscarded' : 'stage322.coordinated')}
    </Link>
  );
  const state = isDiscarded ? (
    <div role="status" className="stack">
      {changeLink}
    </div>
  ) : (
    <QueryState query={query} />
  );
  if (!plan) return state;

  const isAdmin = user.role === 'ADMIN';
  // In network planning, users open an active plan to revise it, so the tools come first. Elsewhere the splices do.
  const isRevised = isPlanning && plan.active && !isDraft;
  const tools = (
    <div className="plan-tools">
      <ObjectEditTools projectId={projectId} kind="SplicePlan" id={planId} canEdit={isAdmin} withoutNote />
      {isAdmin && plan.active && <ActivePlanTools kind={kind} plan={plan} />}
    </div>
  );
  return (
    <PlanCableNames plan={plan}>
      {state}
      {/* If the draft has been discarded, the fields are only disabled, so that typed text can still be read. */}
      <fieldset disabled={isDiscarded}>
        <PlanSummary showsNote={kind.showsNote} plan={plan} isEdited={isAdmin && isDraft} />
        {!isDiscarded && changeLink}
        {isRevised && tools}
        {isAdmin && isDraft && (
          <>
            {parts.proposals(plan)}
            <DraftWork kind={kind} plan={plan} tools={parts.draftTools(plan)} onApproved={showApproved} />
          </>
        )}
        {parts.assignments(plan)}
        {!isRevised && tools}
        {!isDraft && parts.cables(plan)}
        {kind.hint && <p className="soft">{t(kind.hint)}</p>}
      </fieldset>
    </PlanCableNames>
  );
}
