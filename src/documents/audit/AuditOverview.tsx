import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { AuditSummary } from '../../core/contracts/projectAudit.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { auditPath } from './auditPaths.ts';
import { auditQuery } from './auditQuery.ts';
import { BatchGeneration } from './BatchGeneration.tsx';
import { measureCoverage } from './measureCoverage.ts';
import type { ShownBatch } from './useAuditBatch.ts';

interface Props {
  readonly projectId: string;
  readonly batch: ShownBatch;
  readonly reason: Reason;
}

/** Shows the numbers of the project audit, and lets the office have splices proposed for many closures and POPs. */
export function AuditOverview(props: Props) {
  const path = auditPath(props.projectId, apiPath`/summary`);
  const query = useQuery(auditQuery(props.projectId, path, AuditSummary));
  return (
    <div className="audit-overview">
      <div className="stack">
        {query.data && <SummaryCard summary={query.data} />}
        <QueryState query={query} />
      </div>
      <BatchGeneration {...props} />
    </div>
  );
}

const positionStates = ['unknown', 'free', 'reserved', 'occupied', 'conflict'] as const;

function SummaryCard({ summary }: { readonly summary: AuditSummary }) {
  const { t, tFirst } = useTexts();
  const { inventory, reserves, physical, uniqueCandidatePairs, evsPositions, assignments } = summary;
  return (
    <section className="panel">
      <h3>{t('projectAudit.unknownCompleteness')}</h3>
      <FactList
        className="facts object-counts"
        facts={Object.entries(inventory).map(
          ([kind, count]) => [tFirst([`projectAudit.kinds.${kind}`]) ?? kind, count] as const,
        )}
      />
      <FactList
        facts={[
          [t('projectAudit.reserves'), reserves],
          [t('projectAudit.unknownEnds'), physical.unknownEndCables ?? 0],
          [t('projectAudit.uniquePairs'), uniqueCandidatePairs],
          ...assignments.map(
            ({ status, total, completed }) =>
              [
                `${t('planning.tabs.Tasks')} · ${t(`planning.status.${status}`)}`,
                `${total} · ${t('projectAudit.done')}: ${completed}`,
              ] as const,
          ),
        ]}
      />
      <p>{t('projectAudit.endCoverage', measureCoverage(physical))}</p>
      <p>
        EVS ·{' '}
        {positionStates
          .map(
            (state) =>
              `${t(`planning.positionStates.${state.toUpperCase() as Uppercase<typeof state>}`)}: ${evsPositions[state] ?? 0}`,
          )
          .join(' · ')}
      </p>
      <p className="soft">{t('projectAudit.computed')}</p>
    </section>
  );
}
