import type { ProjectSummary } from '../../core/contracts/projects.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { useTexts } from '../../translations/useTexts.ts';

export interface SummaryQuery {
  readonly data: ProjectSummary | undefined;
  readonly error: unknown;
}

/** How the project's cabinets stand, in four figures. */
export function KvzSummary({ summary: { data, error } }: { readonly summary: SummaryQuery }) {
  const { t } = useTexts();
  return (
    <>
      {data && (
        <CollapsibleSection title={t('remaining.projectSummary')}>
          <dl className="facts">
            {[
              [t('kvz'), data.total],
              [t('completedObjects'), data.completed],
              [t('withIssues'), data.withIssues],
              [t('workProgress'), `${data.workProgress}%`],
            ].map(([label, value]) => (
              <div key={label}>
                <dt>{label}</dt>
                <dd>{value}</dd>
              </div>
            ))}
          </dl>
        </CollapsibleSection>
      )}
      <ErrorAlert error={error} />
    </>
  );
}
