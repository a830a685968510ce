import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { type PairProposal, PairProposalPage, type PairReviewInput } from '../../core/contracts/planning.ts';
import { nameListedRecord } from '../../core/display/nameListedRecord.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { ProposalCard } from '../../editing/proposals/ProposalCard.tsx';
import { DecisionButton } from '../../editing/reason/DecisionButton.tsx';
import { SharedReasonField } from '../../editing/reason/SharedReasonField.tsx';
import { useReason } from '../../editing/reason/useReason.ts';
import { ObjectSourceLinks } from '../../editing/sources/ObjectSourceLinks.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly planId: string;
  readonly planVersion: Version;
}

const decisions = { CONFIRM: 'RESOLVED', DISMISS: 'DISMISSED' } as const;

/** The splices that the source documents suggest for a closure's draft. */
export function PairProposalReview({ projectId, planId, planVersion }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const reason = useReason(`pair-review/${planId}`);
  const write = useServerWrite('correction', { onAnswer: reason.markUsed });
  const path = withQuery(apiPath`/projects/${projectId}/splice-proposals/${planId}`, {
    page,
    proposalKind: 'PAIR',
  });
  const pageQuery = readQuery(queryKeys.pairProposals(projectId, planId, page), path, PairProposalPage);
  const proposals = useQuery({ ...pageQuery, placeholderData: keepPreviousData });
  const cables = useProjectCables(projectId, proposals.data !== undefined && proposals.data.total > 0);
  if (!proposals.data?.total && !proposals.error) return null;

  const hasOpen = proposals.data?.items.some(({ state }) => state === 'OPEN');

  function decide({ id, version }: PairProposal, action: PairReviewInput['action']) {
    const reviewPath = apiPath`/projects/${projectId}/splice-proposals/${id}/review-pair`;
    const input = { version, planVersion, action, reason: reason.text };
    const decided = searchAnswer(pageQuery, ({ items }) =>
      items.find((proposal) => proposal.id === id && proposal.state === decisions[action]),
    );
    write.mutate(serverWrite<PairReviewInput>('POST', reviewPath, input, decided, { versionOf: reviewPath }));
  }

  return (
    <section className="proposals" aria-labelledby={`${planId}-pairs`}>
      <h2 id={`${planId}-pairs`}>{t('importApplication.pairTitle')}</h2>
      {hasOpen && (
        <div className="decision-tools">
          <SharedReasonField reason={reason} label={t('topology.comment')} />
        </div>
      )}
      {write.isPending && <SavingNote />}
      {write.error && (
        <div className="write-error">
          <ErrorAlert error={write.error} />
        </div>
      )}
      <PagedList query={proposals} page={page} onPage={setPage} empty={null}>
        {(rows) => (
          <div className="panel">
            {rows.map((proposal) => (
              <ProposalCard key={proposal.id} title={nameTubes(proposal)} proposal={proposal}>
                <ObjectSourceLinks projectId={projectId} kind="SpliceProposal" id={proposal.id} />
                {proposal.state === 'OPEN' && (
                  <fieldset ref={focusParentOnUnmount} className="actions" aria-label={nameTubes(proposal)}>
                    <DecisionButton
                      reason={reason}
                      isRunning={write.isPending}
                      disabled={proposal.conflicts.length > 0}
                      onClick={() => decide(proposal, 'CONFIRM')}
                    >
                      {t('importApplication.resolvePair')}
                    </DecisionButton>
                    <DecisionButton
                      reason={reason}
                      isRunning={write.isPending}
                      onClick={() => decide(proposal, 'DISMISS')}
                    >
                      {t('reference.reject')}
                    </DecisionButton>
                  </fieldset>
                )}
              </ProposalCard>
            ))}
          </div>
        )}
      </PagedList>
      <p className="soft">{t('importApplication.pairHint')}</p>
    </section>
  );

  function nameTubes({ sourceLabel, targetLabel }: PairProposal): string {
    const tube = t('editing.objects.CableTube');
    return [sourceLabel, targetLabel]
      .map((label) => nameListedRecord({ kind: 'CableTube', label }, tube, cables))
      .join(' → ');
  }
}
