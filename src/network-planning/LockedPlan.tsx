import { useQuery } from '@tanstack/react-query';
import { X } from 'lucide-react';
import { type ReactNode, useContext, useEffect, useState } from 'react';
import { Link } from 'react-router';
import type { MuffeWorkspace, PopWorkspace } from '../core/contracts/networkPlanning.ts';
import type { PlanRevision } from '../core/contracts/planning.ts';
import { focusParentOnUnmount } from '../core/ui/focusParentOnUnmount.ts';
import { DraftStoreContext } from '../editing/forms/DraftStoreContext.ts';
import { discardPlanDrafts, listPlanDrafts } from '../editing/writing/planDrafts.ts';
import { planQueryOf } from '../splice-plans/planKinds.ts';
import { useIsDiscarded } from '../splice-plans/useIsDiscarded.ts';
import { useTexts } from '../translations/useTexts.ts';
import type { GivenOwner } from './advanced/AdvancedTools.tsx';
import { listUnsavedChoices } from './listUnsavedChoices.ts';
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

/**
 * Shown for a plan that can only be changed with the advanced tools, and links to these. If a colleague has approved
 * or replaced the plan before the user has saved everything, also lists what is missing.
 */
export function LockedPlan({ projectId, kind, ownerId, plan, workspace, children }: Props) {
  const { t } = useTexts();
  const drafts = useContext(DraftStoreContext);
  const unsaved = drafts ? listUnsavedChoices(listPlanDrafts(drafts, ownerId), ownerId, workspace) : [];
  const isAllSaved = unsaved.length === 0;
  // Discards drafts that the plan already contains. Otherwise the browser would ask about unsaved changes when the page
  // is closed.
  useEffect(() => {
    if (drafts && isAllSaved) discardPlanDrafts(drafts, ownerId);
  }, [drafts, isAllSaved, ownerId]);
  // The draft store doesn't notify components of changes.
  const [, rerender] = useState({});
  function discard() {
    if (drafts) discardPlanDrafts(drafts, ownerId);
    rerender({});
  }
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
      {isAllSaved ? (
        <p role="status" className={isApproved ? 'done-note' : undefined}>
          {t(isApproved ? 'planningFlow.approved' : draftState)}
        </p>
      ) : (
        <>
          <p role="alert">{t(isApproved ? 'planningFlow.errors.PLAN_IMMUTABLE' : draftState)}</p>
          <div className="work-warning">
            <b>{t('editing.unsaved')}</b>
            <ul>
              {unsaved.map((choice) => (
                <li key={choice}>{choice}</li>
              ))}
            </ul>
          </div>
          <button ref={focusParentOnUnmount} type="button" onClick={discard}>
            <X size={20} aria-hidden />
            {t('planningFlow.discardLocal')}
          </button>
        </>
      )}
      {isApproved && <OpenCables ownerId={ownerId} workspace={workspace} />}
      {children}
      <Link className={isApproved && isAllSaved ? 'button' : 'button primary'} to={tools} state={owner}>
        {t('planningFlow.revision')}
      </Link>
    </section>
  );
}
