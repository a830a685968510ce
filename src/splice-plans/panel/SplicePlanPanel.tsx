import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { useLocation, useSearchParams } from 'react-router';
import { createBackoffPoll } from '../../core/api/polls.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { revisionsQuery, startPlan } from '../startPlan.ts';
import { canStartPlan, chooseRevision } from './chooseRevision.ts';
import { PlanDetail, type PlanDetailProps } from './PlanDetail.tsx';
import type { SplicePlan } from './planParts.ts';
import { RevisionSelect } from './RevisionSelect.tsx';
import './plan.css';

interface Props<Plan> extends Omit<PlanDetailProps<Plan>, 'planId'> {
  readonly ownerId: string;
  /** Whether there are any revisions. If not, none are requested. */
  readonly hasPlans?: boolean;
}

/** The revisions of a closure's or POP's splice plan, and the details of the chosen one. */
export function SplicePlanPanel<Plan extends SplicePlan>({
  ownerId,
  hasPlans = true,
  ...detail
}: Props<Plan>) {
  const { kind, projectId, user } = detail;
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const [poll] = useState(createBackoffPoll);
  const revisions = useQuery({
    ...revisionsQuery(kind, projectId, ownerId, page),
    ...poll,
    enabled: hasPlans,
    placeholderData: keepPreviousData,
  });
  const items = hasPlans ? revisions.data?.items : [];

  const [askedId, ask] = useAskedRevision();
  const { pathname } = useLocation();
  // A draft with unsaved input stays on screen, even if another user approves a plan in the meantime.
  const planId = useHeldWhileDirty(chooseRevision(askedId, items ?? []), `${pathname} ${askedId} ${page}`);
  const shownPart = useGuardedPart();
  const creation = useFibreWrite();

  return (
    <section className="splice-plan">
      <div className="heading">
        <h2>{t(kind.heading)}</h2>
        {canStartPlan({ role: user.role, page, revisions: items }) && (
          <RunButton
            className="primary"
            isRunning={creation.isPending}
            onClick={() =>
              creation.mutate(startPlan(kind, projectId, ownerId), {
                // Shows the new draft instead of a revision that was chosen before.
                onSuccess: (_answer, isLate) => isLate || ask(undefined),
              })
            }
          >
            <Plus size={20} aria-hidden />
            {t('reziz.createPlan')}
          </RunButton>
        )}
        {items && planId && (
          <RevisionSelect
            kind={kind}
            projectId={projectId}
            revisions={items}
            value={planId}
            onChange={(id) => shownPart.askBefore(() => ask(id))}
          />
        )}
      </div>
      {items?.length === 0 && !planId && <p className="soft">{t(kind.noPlan)}</p>}
      <Pagination
        page={page}
        total={revisions.data?.total ?? 0}
        onPage={(next) =>
          shownPart.askBefore(() => {
            ask(undefined);
            setPage(next);
          })
        }
        isEmpty={items?.length === 0 && !revisions.isPlaceholderData}
      />
      {planId && (
        <DirtyFlagContext value={shownPart.report}>
          <PlanDetail key={planId} {...detail} planId={planId} />
        </DirtyFlagContext>
      )}
      {creation.isPending && <SavingNote />}
      <ErrorAlert error={creation.error} />
      {hasPlans && <QueryState query={revisions} />}
    </section>
  );
}

/**
 * Holds the chosen revision. It starts with the revision in the address, and is reset when the address names
 * another.
 */
function useAskedRevision() {
  const [parameters] = useSearchParams();
  const named = parameters.get('plan') || undefined;
  const [asked, setAsked] = useState({ named, id: named });
  if (asked.named !== named) setAsked({ named, id: named });
  return [asked.named === named ? asked.id : named, (id?: string) => setAsked({ named, id })] as const;
}
