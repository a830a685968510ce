import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type AuditFinding, AuditFindingPage, type FindingKind } from '../../core/contracts/projectAudit.ts';
import type { TopologyDecisionInput } from '../../core/contracts/recognition.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { SharedReasonField } from '../../editing/reason/SharedReasonField.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SourceSelect } from '../planning/SourceSelect.tsx';
import { searchDecision, topologyItemQuery } from '../topology/searchDecision.ts';
import { auditPath } from './auditPaths.ts';
import { auditQuery } from './auditQuery.ts';
import { FindingCard, type Variant } from './FindingCard.tsx';
import { PROJECT_AUDIT } from './useAuditBatch.ts';
import { useAuditSource } from './useAuditSource.ts';

interface Props {
  readonly projectId: string;
  readonly kind: FindingKind;
  /** Whether the user can't choose another import, because an open batch is based on this one. */
  readonly isSourceFixed: boolean;
  readonly reason: Reason;
}

/** Lists the findings of an analysis that need a user's decision. */
export function FindingList({ projectId, kind, isSourceFixed, reason }: Props) {
  const { t } = useTexts();
  const source = useAuditSource();
  const [search, setSearch] = useSearchParamState('search');
  const [page, setPage] = useListPage();
  const path = withQuery(auditPath(projectId, apiPath`/findings`), {
    jobId: source.runId,
    kind,
    page,
    search,
  });
  const query = useQuery({
    ...auditQuery(projectId, path, AuditFindingPage),
    placeholderData: keepPreviousData,
    enabled: source.runId !== '',
  });
  const write = useServerWrite('derivedTopology', { name: PROJECT_AUDIT, onAnswer: reason.markUsed });

  function decide(finding: AuditFinding, variant: Variant | undefined) {
    const { id, jobId, version } = finding;
    const input: TopologyDecisionInput = {
      version,
      action: variant ? 'CONFIRM' : 'COMMENT',
      comment: reason.text,
      fields: variant ? { selectedVariant: variant } : {},
    };
    const findingPath = apiPath`/projects/${projectId}/analyses/${jobId}/topology/${id}`;
    const search = searchDecision(topologyItemQuery(projectId, jobId, id), input);
    write.mutate(serverWrite<TopologyDecisionInput>('PATCH', findingPath, input, search));
  }

  return (
    <>
      <div className="decision-tools">
        <SourceSelect
          projectId={projectId}
          value={source.id}
          onChange={source.choose}
          isDisabled={isSourceFixed}
        />
        <SharedReasonField reason={reason} />
      </div>
      {isSourceFixed && <small>{t('projectAudit.sourceFixed')}</small>}
      {write.error && (
        <div className="write-error">
          <ErrorAlert error={write.error} />
        </div>
      )}
      {source.runId === '' ? (
        <p className="soft">{t('projectAudit.selectSource')}</p>
      ) : (
        <section className="proposal-list" aria-label={t(`projectAudit.tabs.${kind}`)}>
          <PagedList
            query={query}
            page={page}
            onPage={setPage}
            search={{ value: search, onChange: setSearch }}
          >
            {(findings) => (
              <ul className="plan-cards">
                {findings.map((finding) => (
                  <FindingCard
                    key={finding.id}
                    projectId={projectId}
                    finding={finding}
                    isBusy={write.isPending}
                    reason={reason}
                    onDecide={(variant) => decide(finding, variant)}
                  />
                ))}
              </ul>
            )}
          </PagedList>
        </section>
      )}
    </>
  );
}
