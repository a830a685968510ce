import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import { ArrowRight, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { MuffeWorkspace, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { RefreshButton } from '../../objects/RefreshButton.tsx';
import type { SplicePlan } from '../../splice-plans/panel/planParts.ts';
import { type PlanKindEntry, planQuery } from '../../splice-plans/planKinds.ts';
import { startPlan } from '../../splice-plans/startPlan.ts';
import { useShownAsDraft } from '../../splice-plans/useShownAsDraft.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { LockedPlan } from '../LockedPlan.tsx';
import type { PlanningKind } from '../planningKinds.ts';
import { PlanApprovalPanel } from './PlanApprovalPanel.tsx';
import { SimpleLocalReserves } from './SimpleLocalReserves.tsx';

interface Place {
  readonly projectId: string;
  readonly kind: Exclude<PlanningKind, 'kvz'>;
  /** Id of the closure or POP. */
  readonly ownerId: string;
}

interface Props<Workspace, Plan> {
  readonly place: Place;
  readonly kind: PlanKindEntry<Plan>;
  readonly query: UseQueryResult<Workspace>;
  readonly name: (workspace: Workspace) => string;
  /** Renders the form that adds splices to a draft. */
  readonly editor: (workspace: Workspace, plan: Plan) => ReactNode;
  /** Renders the saved splices. */
  readonly saved: (workspace: Workspace) => ReactNode;
}

/** The splice plan of a closure or POP, from its first draft to its approval. */
export function SimplePlan<Workspace extends MuffeWorkspace | PopWorkspace, Plan extends SplicePlan>(
  props: Props<Workspace, Plan>,
) {
  const { place, kind, query, name, saved } = props;
  const workspace = query.data;
  return (
    <>
      {workspace && (
        <>
          {workspace.plan ? (
            <Revision {...props} workspace={workspace} planId={workspace.plan.id} />
          ) : (
            <>
              <h2>{name(workspace)}</h2>
              <FirstDraft kind={kind} place={place} />
            </>
          )}
          {saved(workspace)}
          <Ways {...place} />
        </>
      )}
      <QueryState query={query} />
    </>
  );
}

interface RevisionProps<Workspace, Plan> extends Props<Workspace, Plan> {
  readonly workspace: Workspace;
  readonly planId: string;
}

function Revision<Workspace extends MuffeWorkspace | PopWorkspace, Plan extends SplicePlan>(
  props: RevisionProps<Workspace, Plan>,
) {
  const { place, kind, query, name, editor, workspace, planId } = props;
  const { projectId, ownerId } = place;
  const { t } = useTexts();
  const planning = useQuery(planQuery(kind, projectId, planId));
  const plan = planning.data;
  const [isDraft, showApproved] = useShownAsDraft(plan);
  return (
    <>
      <header className="heading">
        <div>
          <h2>{name(workspace)}</h2>
          {plan && (
            <p className="soft">
              {t(`reziz.planStatuses.${plan.status}`)} · {t('reziz.revision')} {plan.revision}
            </p>
          )}
        </div>
        <RefreshButton query={query} />
      </header>
      {plan && isDraft && (
        <>
          {editor(workspace, plan)}
          <SimpleLocalReserves ownerId={ownerId} workspace={workspace} plan={plan} />
          <PlanApprovalPanel kind={kind} plan={plan} onApproved={showApproved} />
        </>
      )}
      {plan && !isDraft && (
        <LockedPlan {...place} plan={plan} workspace={workspace}>
          <p className="soft">{t('simplePlanning.revisionRequired')}</p>
        </LockedPlan>
      )}
      <QueryState query={planning} />
    </>
  );
}

interface FirstDraftProps {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly place: Place;
}

function FirstDraft({ kind, place: { projectId, ownerId } }: FirstDraftProps) {
  const { t } = useTexts();
  const creation = useFibreWrite();
  return (
    <section className="panel stack">
      <p>{t('simplePlanning.noPlan')}</p>
      {creation.isPending && <SavingNote />}
      <ErrorAlert error={creation.error} />
      <RunButton
        className="primary"
        isRunning={creation.isPending}
        onClick={() => creation.mutate(startPlan(kind, projectId, ownerId))}
      >
        <Plus size={20} aria-hidden />
        {t('reziz.createPlan')}
      </RunButton>
    </section>
  );
}

/** Links to the next steps. */
function Ways({ projectId, kind, ownerId }: Place) {
  const { t } = useTexts();
  const planning = `/projects/${projectId}/network-planning`;
  const isPop = kind === 'popEvs';
  return (
    <nav className="actions" aria-label={t('planningFlow.continue')}>
      {!isPop && (
        <Link className="button" to={`${planning}/popEvs/new`}>
          {t('simplePlanning.nextPop')}
          <ArrowRight size={20} aria-hidden />
        </Link>
      )}
      <Link className="button" to={`${planning}/cables/new?${isPop ? 'pop' : 'muffe'}=${ownerId}`}>
        <Plus size={20} aria-hidden />
        {t('simplePlanning.addCable')}
      </Link>
      <Link className="button" to={`${planning}/${kind}/${ownerId}/plan`}>
        {t('simplePlanning.advanced')}
      </Link>
    </nav>
  );
}
