import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useContext, useEffect } from 'react';
import { Link } from 'react-router';
import type { MuffeWorkspace, PopWorkspace } from '../core/contracts/networkPlanning.ts';
import type { PlanRevision } from '../core/contracts/planning.ts';
import { DraftStoreContext } from '../editing/forms/DraftStoreContext.ts';
import { releasePlanDrafts } from '../editing/writing/planDrafts.ts';
import { planQueryOf } from '../splice-plans/planKinds.ts';
import { useIsDiscarded } from '../splice-plans/useIsDiscarded.ts';
import { useTexts } from '../translations/useTexts.ts';
import type { GivenOwner } from './advanced/AdvancedTools.tsx';
import { OpenCables } from './OpenCables.tsx';
import type { PlanningKind } from './planningKinds.ts';

interface Props {
  readonly projectId: string;
  readonly kind: Exclude<PlanningKind, 'kvz'>;
  /** The closure or POP. */
  readonly ownerId: string;
  readonly plan: Pick<PlanRevision, 'id' | 'status'>;
  readonly workspace: MuffeWorkspace | PopWorkspace;
  readonly children?: ReactNode;
}

/** Stands where a plan can be changed with the advanced tools only. */
export function LockedPlan({ projectId, kind, ownerId, plan, workspace, children }: Props) {
  const { t } = useTexts();
  const drafts = useContext(DraftStoreContext);
  useEffect(() => {
    if (drafts) releasePlanDrafts(drafts, ownerId);
  }, [drafts, ownerId]);
  const planning = `/projects/${projectId}/network-planning`;
  const owner: GivenOwner = { kind: kind === 'muffen' ? 'Muffe' : 'Pop', id: ownerId };
  const isDraft = plan.status === 'DRAFT';
  const place = { kind: owner.kind, projectId, planId: plan.id };
  // Whoever comes back to it, or goes on to the tools, is told when it is gone.
  const draft = useQuery({ ...planQueryOf(place), enabled: isDraft, staleTime: 0 });
  const isDiscarded = useIsDiscarded(draft);
  // Unless it is named, the tools show the plan in force, not the draft that is to replace it.
  const tools =
    isDraft && !isDiscarded ? `${planning}/${kind}/${ownerId}/plan?plan=${plan.id}` : `${planning}/advanced`;
  const draftState = isDiscarded ? 'stage322.draftDiscarded' : 'planningFlow.revisionNeeded';
  return (
    <section className="panel stack">
      <p role="status">{t(plan.status === 'APPROVED' ? 'planningFlow.approved' : draftState)}</p>
      {plan.status === 'APPROVED' && <OpenCables ownerId={ownerId} workspace={workspace} />}
      {children}
      <Link className="button primary" to={tools} state={owner}>
        {t('planningFlow.revision')}
      </Link>
    </section>
  );
}
