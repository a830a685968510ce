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
  /** Id of the closure or POP. */
  readonly ownerId: string;
  readonly plan: Pick<PlanRevision, 'id' | 'status'>;
  readonly workspace: MuffeWorkspace | PopWorkspace;
  readonly children?: ReactNode;
}

/** Shown for a plan that can only be changed with the advanced tools, and links to these. */
export function LockedPlan({ projectId, kind, ownerId, plan, workspace, children }: Props) {
  const { t } = useTexts();
  const drafts = useContext(DraftStoreContext);
  useEffect(() => {
    if (drafts) releasePlanDrafts(drafts, ownerId);
  }, [drafts, ownerId]);
  const planning = `/projects/${projectId}/network-planning`;
  const owner: GivenOwner = { kind: kind === 'muffen' ? 'Muffe' : 'Pop', id: ownerId };
  const isDraft = plan.status === 'DRAFT';
  const isApproved = plan.status === 'APPROVED';
  const place = { kind: owner.kind, projectId, planId: plan.id };
  // Refetched on every visit, so that this screen and the advanced tools notice if the draft has been discarded.
  const draft = useQuery({ ...planQueryOf(place), enabled: isDraft, staleTime: 0 });
  const isDiscarded = useIsDiscarded(draft);
  // Without the draft's id, the advanced tools would show the approved plan that the draft is to replace.
  const tools =
    isDraft && !isDiscarded ? `${planning}/${kind}/${ownerId}/plan?plan=${plan.id}` : `${planning}/advanced`;
  const draftState = isDiscarded ? 'stage322.draftDiscarded' : 'planningFlow.revisionNeeded';
  return (
    <section className="panel stack">
      <p role="status" className={isApproved ? 'done-note' : undefined}>
        {t(isApproved ? 'planningFlow.approved' : draftState)}
      </p>
      {isApproved && <OpenCables ownerId={ownerId} workspace={workspace} />}
      {children}
      <Link className={isApproved ? 'button' : 'button primary'} to={tools} state={owner}>
        {t('planningFlow.revision')}
      </Link>
    </section>
  );
}
