import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { CheckCheck } from 'lucide-react';
import { useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type ListedProposal, ListedProposalPage } from '../../core/contracts/documentPlanning.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useRetainedIds } from '../../core/ui/useRetainedIds.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { searchByMark } from '../../editing/cables/searchByMark.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { DecisionButton } from '../../editing/reason/DecisionButton.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import type { WriteCallbacks } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningProposalCard } from './PlanningProposalCard.tsx';
import { ProposalFilters, readFilters } from './ProposalFilters.tsx';
import { ReviewDialog } from './ReviewDialog.tsx';
import { stateAfter } from './reviewProposals.ts';
import { type Review, useProposalWrites } from './useProposalWrites.ts';
import { useRetainedProposals } from './useRetainedProposals.ts';

interface Props {
  readonly projectId: string;
  /** Whether only proposals with conflicts are listed. */
  readonly isAboutConflicts: boolean;
  readonly reason: Reason;
}

/**
 * Lists the splices that applied imports propose for the drafts of all closures and POPs, and lets the user decide.
 */
export function ProposalList({ projectId, isAboutConflicts, reason }: Props) {
  const { t } = useTexts();
  const section = useRef<HTMLElement>(null);
  const [parameters] = useSearchParams();
  const [search] = useSearchParamState('search');
  const [state] = useSearchParamState('state');
  const [page, setPage] = useListPage();
  const filters = readFilters(parameters);
  const cables = useProjectCables(projectId, search !== '' || Boolean(filters.cable));
  const path = withQuery(apiPath`/projects/${projectId}/planning/proposals`, {
    ...filters,
    cable: filters.cable && searchByMark(filters.cable, cables),
    page,
    search: searchByMark(search, cables, true),
    ...(isAboutConflicts && { category: 'CONFLICT', state: 'OPEN' }),
    ...(state !== '' && { state }),
  });
  const query = useQuery({
    ...readQuery(queryKeys.splicePlanning(projectId, path), path, ListedProposalPage),
    placeholderData: keepPreviousData,
  });
  const { write, review, askForSiteReview } = useProposalWrites(projectId, reason);
  const [opened, setOpened] = useState<ListedProposal>();
  // The selection belongs to one page and filter, and is empty on any other.
  const [ticked, setTicked] = useState({ path, ids: [] as readonly string[] });
  const tickedIds = ticked.path === path ? ticked.ids : [];
  const rows = query.data?.items ?? [];
  const standing = useRetainedProposals(query, path);
  const openIds = rows.filter(canBeDecided).map(({ id }) => id);
  const worked = useRetainedIds(openIds, path);
  const [decided, setDecided] = useState<Readonly<Record<string, ListedProposal['state']>>>({});
  // The dialog stays open if another user's decision removes the proposal from the list.
  const reviewed = rows.find(({ id }) => id === opened?.id) ?? opened;
  const chosen = rows.filter((proposal) => isSafePair(proposal) && tickedIds.includes(proposal.id));

  function tick(id: string) {
    const others = tickedIds.filter((other) => other !== id);
    setTicked({ path, ids: others.length < tickedIds.length ? others : [...tickedIds, id] });
  }

  const then = { onSuccess: keepFocus, onError: keepFocus };
  function keepFocus() {
    takeLostFocus(section.current);
  }
  function decide(proposals: readonly ListedProposal[], input: Review, after: WriteCallbacks) {
    const states = Object.fromEntries(proposals.map(({ id }) => [id, stateAfter[input.action]]));
    const onStored = () => setDecided((last) => ({ ...last, ...states }));
    review(proposals, input, { ...after, onStored });
  }

  return (
    <section
      ref={section}
      tabIndex={-1}
      className="proposal-list"
      aria-label={t('projectAudit.tabs.proposals')}
    >
      <ProposalFilters isAboutConflicts={isAboutConflicts} />
      {!reviewed && write.error && (
        <div className="write-error">
          <ErrorAlert error={write.error} />
        </div>
      )}
      <PagedList
        query={{
          ...query,
          data: query.data && { items: standing, total: Math.max(query.data.total, standing.length) },
        }}
        page={page}
        onPage={setPage}
        isNarrowed={[search, state, ...Object.values(filters)].some(Boolean)}
      >
        {(proposals) => (
          <ul className="plan-cards">
            {proposals.map((proposal) => (
              <PlanningProposalCard
                key={proposal.id}
                projectId={projectId}
                proposal={proposal}
                state={rows.includes(proposal) ? proposal.state : decided[proposal.id]}
                isWorked={worked.has(proposal.id)}
                tick={
                  isSafePair(proposal) && rows.includes(proposal)
                    ? { isSet: tickedIds.includes(proposal.id), onChange: () => tick(proposal.id) }
                    : undefined
                }
                isBusy={write.isPending}
                reason={reason}
                onReview={() => {
                  write.reset();
                  setOpened(proposal);
                }}
                onDecide={(action) => decide([proposal], { action, reason: reason.text }, then)}
                onSiteReview={() => askForSiteReview(proposal, reason.text, then)}
              />
            ))}
          </ul>
        )}
      </PagedList>
      {rows.some(isSafePair) && (
        <div className="bulk-review">
          <DecisionButton
            reason={reason}
            disabled={write.isPending || chosen.length === 0}
            onClick={() => decide(chosen, { action: 'ACCEPT', reason: reason.text }, then)}
          >
            <CheckCheck size={20} aria-hidden />
            {t('projectAudit.acceptSelected')}
          </DecisionButton>
          <p className="soft">{t('planning.bulkHint')}</p>
        </div>
      )}
      {reviewed && (
        <ReviewDialog
          projectId={projectId}
          proposal={reviewed}
          reason={reason}
          write={write}
          onAccept={(input, after) => decide([reviewed], input, after)}
          onClose={() => setOpened(undefined)}
        />
      )}
    </section>
  );
}

function canBeDecided({ state, plan }: ListedProposal): boolean {
  return state === 'OPEN' && plan.status === 'DRAFT';
}

/** Whether the proposal can be accepted together with others. All others must be reviewed one by one. */
function isSafePair({ state, reviewCategory, proposalKind }: ListedProposal): boolean {
  return state === 'OPEN' && reviewCategory === 'PROPOSED' && proposalKind === 'PAIR';
}
