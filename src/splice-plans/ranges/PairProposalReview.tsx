import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { type PairProposal, PairProposalPage, type PairReviewInput } from '../../core/contracts/planning.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { takeLostFocus } from '../../editing/dialog/takeLostFocus.ts';
import { isReason, SHORTEST_REASON } from '../../editing/isReason.ts';
import { ProposalCard } from '../../editing/proposals/ProposalCard.tsx';
import { SavingNote } from '../../editing/SavingNote.tsx';
import { ObjectSourceLinks } from '../../editing/sources/ObjectSourceLinks.tsx';
import { useKeptInput } from '../../editing/useKeptInput.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './ranges.css';

interface Props {
  readonly projectId: string;
  readonly planId: string;
  readonly planVersion: Version;
}

const decisions = { CONFIRM: 'RESOLVED', DISMISS: 'DISMISSED' } as const;

/** What the source documents suggest for a closure's draft. */
export function PairProposalReview({ projectId, planId, planVersion }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const [{ reason, usedReason }, setReason] = useKeptInput(
    `pair-review:${planId}`,
    () => ({ reason: '', usedReason: '' }),
    (typed) => typed.reason.trim() !== '' && typed.reason !== typed.usedReason,
  );
  const write = useServerWrite('correction');
  const path = withQuery(apiPath`/projects/${projectId}/splice-proposals/${planId}`, {
    page,
    proposalKind: 'PAIR',
  });
  const pageQuery = readQuery(queryKeys.pairProposals(projectId, planId, page), path, PairProposalPage);
  const proposals = useQuery({ ...pageQuery, placeholderData: keepPreviousData });
  if (!proposals.data?.total && !proposals.error) return null;

  const hasOpen = proposals.data?.items.some(({ state }) => state === 'OPEN');
  const isExplained = isReason(reason);

  function decide({ id, version }: PairProposal, action: PairReviewInput['action'], button: HTMLElement) {
    const card = button.closest('article');
    const reviewPath = apiPath`/projects/${projectId}/splice-proposals/${id}/review-pair`;
    const input = { version, planVersion, action, reason };
    const decided = searchAnswer(pageQuery, ({ items }) =>
      items.find((proposal) => proposal.id === id && proposal.state === decisions[action]),
    );
    write.mutate(serverWrite<PairReviewInput>('POST', reviewPath, input, decided), {
      // It stays for the next one.
      onStored: () => setReason((typed) => ({ ...typed, usedReason: reason })),
      // The buttons are gone with the decision.
      onSettled: () => takeLostFocus(card),
    });
  }

  return (
    <section className="proposals" aria-labelledby={`${planId}-pairs`}>
      <h2 id={`${planId}-pairs`}>{t('importApplication.pairTitle')}</h2>
      <div className="pair-decisions">
        {hasOpen && (
          <label>
            {t('topology.comment')}
            <textarea
              value={reason}
              onChange={({ target }) => setReason({ reason: target.value, usedReason })}
              rows={1}
              minLength={SHORTEST_REASON}
              maxLength={4000}
            />
          </label>
        )}
        {write.isPending && <SavingNote />}
        <ErrorAlert error={write.error} />
        <PagedList query={proposals} page={page} onPage={setPage} empty={null}>
          {(rows) => (
            <div className="panel">
              {rows.map((proposal) => (
                <ProposalCard key={proposal.id} title={nameTubes(proposal)} proposal={proposal}>
                  <ObjectSourceLinks projectId={projectId} kind="SpliceProposal" id={proposal.id} />
                  {proposal.state === 'OPEN' && (
                    <div className="actions">
                      <RunButton
                        isRunning={write.isPending}
                        disabled={!isExplained || proposal.conflicts.length > 0}
                        onClick={({ currentTarget }) => decide(proposal, 'CONFIRM', currentTarget)}
                      >
                        {t('importApplication.resolvePair')}
                      </RunButton>
                      <GatedButton
                        isRunning={write.isPending}
                        offReason={isExplained ? undefined : t('planning.reasonFirst')}
                        onClick={({ currentTarget }) => decide(proposal, 'DISMISS', currentTarget)}
                      >
                        {t('reference.reject')}
                      </GatedButton>
                    </div>
                  )}
                </ProposalCard>
              ))}
            </div>
          )}
        </PagedList>
      </div>
      <p className="soft">{t('importApplication.pairHint')}</p>
    </section>
  );

  function nameTubes({ sourceLabel, targetLabel }: PairProposal): string {
    const tube = t('editing.objects.CableTube');
    return `${cleanLabel(sourceLabel, tube)} → ${cleanLabel(targetLabel, tube)}`;
  }
}
