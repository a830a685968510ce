import type { ProjectSummary } from '../../core/contracts/projects.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { useTexts } from '../../translations/useTexts.ts';

export interface SummaryQuery {
  readonly data: ProjectSummary | undefined;
  readonly error: unknown;
}

/** How the project's cabinets stand, in four figures. Its line is there before they are, so that nothing jumps. */
export function KvzSummary({ summary: { data, error } }: { readonly summary: SummaryQuery }) {
  const { t } = useTexts();
  return (
    <>
      {(data || !error) && (
        <CollapsibleSection title={t('remaining.projectSummary')}>
          {data ? <Figures summary={data} /> : <LoadingIndicator />}
        </CollapsibleSection>
      )}
      <ErrorAlert error={error} />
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
        [t('workProgress'), `${summary.workProgress}%`],
      ]}
    />
  );
}
