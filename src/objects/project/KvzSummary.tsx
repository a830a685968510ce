import type { ProjectSummary } from '../../core/contracts/projects.ts';
import { formatPercent } from '../../core/display/formatPercent.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { QueryState, type ShownQuery } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';

export interface SummaryQuery extends ShownQuery {
  readonly data: ProjectSummary | undefined;
}

/**
 * Four numbers about the project's cabinets. Takes up its space while they are loading, so that the page doesn't
 * shift.
 */
export function KvzSummary({ summary }: { readonly summary: SummaryQuery }) {
  const { t } = useTexts();
  const { data, error } = summary;
  return (
    <>
      {(data || !error) && (
        <CollapsibleSection title={t('remaining.projectSummary')}>
          {data ? <Figures summary={data} /> : <LoadingIndicator />}
        </CollapsibleSection>
      )}
      {Boolean(error) && <QueryState query={summary} />}
    </>
  );
}

function Figures({ summary }: { readonly summary: ProjectSummary }) {
  const { t } = useTexts();
  return (
    <FactList
      facts={[
        [t('kvz'), summary.total],
        [t('completedObjects'), summary.completed],
        [t('withIssues'), summary.withIssues],
        [t('workProgress'), formatPercent(summary.workProgress)],
      ]}
    />
  );
}
