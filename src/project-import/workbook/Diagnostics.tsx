import { Download } from 'lucide-react';
import { type ReactNode, type RefObject, useDeferredValue, useMemo, useState } from 'react';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { downloadCorrectedExcel } from '../wizard/importClient.ts';
import { groupIssues, ISSUE_FILTERS, type IssueFilter, listIssues } from './groupIssues.ts';
import { IssueGroups } from './IssueGroups.tsx';
import type { SheetList } from './sheetNames.ts';
import type { WorkbookWrites } from './useWorkbookWrites.ts';

interface Props {
  readonly session: ImportSession;
  readonly sheets: SheetList;
  readonly writes: WorkbookWrites;
  readonly heading: RefObject<HTMLHeadingElement | null>;
  readonly onOpenIssue: (issue: ImportIssue) => void;
  readonly conflicts: ReactNode;
}

/** Lists all issues of the workbook, and offers its corrected version for download. */
export function Diagnostics({ session, heading, conflicts, ...tools }: Props) {
  const { t } = useTexts();
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState<IssueFilter>('ALL');
  // Deferred, so that typing stays responsive while the list is filtered.
  const wanted = useDeferredValue(search);
  const chosen = useDeferredValue(filter);
  const { errors, warnings, infos, summary, diff } = session;
  const issues = useMemo(() => listIssues({ errors, warnings, infos }), [errors, warnings, infos]);
  const groups = useMemo(() => groupIssues(issues, chosen, wanted), [issues, chosen, wanted]);
  const count = groups.reduce((sum, group) => sum + group.issues.length, 0);
  return (
    <CollapsibleSection
      onDemand
      title={
        <h2>
          {t('projectImport.excel.technicalDiagnostics')} <span className="badge">{count}</span>
        </h2>
      }
    >
      {diff.canApply && summary.canApply === false && (
        <p className="soft">{t('projectImport.excel.noExistingConflictButErrors')}</p>
      )}
      {conflicts}
      <section className="import-issue-list">
        <h3 ref={heading} tabIndex={-1}>
          {t('projectImport.excel.issues')} ({count})
        </h3>
        <DebouncedSearchField label={t('projectImport.excel.search')} value={search} onChange={setSearch} />
        <fieldset className="tabs" aria-label={t('projectImport.excel.filters')}>
          {ISSUE_FILTERS.map((value) => (
            <button
              key={value}
              type="button"
              aria-pressed={value === filter}
              onClick={() => setFilter(value)}
            >
              {t(`projectImport.excel.filter.${value}`)}
            </button>
          ))}
        </fieldset>
        <IssueGroups session={session} groups={groups} {...tools} />
      </section>
      <CorrectedWorkbook sessionId={session.sessionId} writes={tools.writes} />
    </CollapsibleSection>
  );
}

function CorrectedWorkbook({
  sessionId,
  writes: { online, fail, forgetOutcome },
}: {
  readonly sessionId: string;
  readonly writes: WorkbookWrites;
}) {
  const { t } = useTexts();
  const [isLoading, setIsLoading] = useState(false);

  async function download() {
    forgetOutcome();
    setIsLoading(true);
    await downloadCorrectedExcel(sessionId).catch(fail);
    setIsLoading(false);
  }

  return (
    <RunButton isRunning={isLoading} disabled={!online} onClick={() => void download()}>
      <Download size={20} aria-hidden /> {t('projectImport.excel.export')}
    </RunButton>
  );
}
