/*
 * Renders the cards of one tab, or a text for the tab if its list is empty. The tab's name is also
 * the key of its list in the report. All cards share one cables value, and only the first `count`
 * objects are drawn.
 */
import { memo } from 'react';
import type { PeriodReport } from '../../core/contracts/periodReport.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { KvzReportCard, MuffeReportCard, PopReportCard } from './ReportCards.tsx';
import { useProgressiveRows } from './useProgressiveRows.ts';

export type ReportTab = 'kvz' | 'muffen' | 'pops';

interface Props {
  readonly projectId: string;
  readonly report: PeriodReport;
  readonly tab: ReportTab;
}

const emptyTexts = {
  kvz: 'periodReport.emptyKvz',
  muffen: 'periodReport.emptyMuffen',
  pops: 'periodReport.emptyPops',
} as const;

export const ReportList = memo(function ReportList({ projectId, report, tab }: Props) {
  const { t } = useTexts();
  const { length } = report[tab];
  // The flag is false for an empty list, where no card would use the cables.
  const cables = useProjectCables(projectId, length > 0);
  const place = { projectId, cables };
  // Has to run before the return for empty lists, since hooks can't be called conditionally.
  const count = useProgressiveRows(length);
  if (length === 0) return <EmptyState title={t(emptyTexts[tab])} />;
  return (
    <ul className="period-cards">
      {tab === 'kvz' &&
        report.kvz.slice(0, count).map((kvz) => <KvzReportCard key={kvz.id} {...place} kvz={kvz} />)}
      {tab === 'muffen' &&
        report.muffen
          .slice(0, count)
          .map((muffe) => <MuffeReportCard key={muffe.id} {...place} muffe={muffe} />)}
      {tab === 'pops' &&
        report.pops.slice(0, count).map((pop) => <PopReportCard key={pop.id} {...place} pop={pop} />)}
    </ul>
  );
});
