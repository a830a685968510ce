/*
 * Shows the days, the loading state, the key figures and the tabbed lists of a report. Without a
 * report, only the heading and the query state appear; without activity, a note replaces the tabs,
 * but the figures stay. ReportView owns the selected tab, while ReportTabs remembers which lists
 * have been opened.
 */
import { useMemo, useState } from 'react';
import type { PeriodReport } from '../../core/contracts/periodReport.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { QueryState, type ShownQuery } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { describeDays, type Period } from './periodChoice.ts';
import { ReportList, type ReportTab } from './ReportList.tsx';

interface Props {
  readonly projectId: string;
  readonly period: Period;
  readonly query: ShownQuery & { readonly data: PeriodReport | undefined };
}

/** The report for the shown period. The selected tab stays the same when the period changes. */
export function ReportView({ projectId, period, query }: Props) {
  const { t, locale } = useTexts();
  // Kept here rather than in ReportTabs, whose key contains the period: new days mount it afresh
  // and would reset the tab.
  const [tab, setTab] = useState<ReportTab>('kvz');
  const { data: report } = query;
  // Memoized, since formatting dates is slow, and changing the tab doesn't affect them.
  const days = useMemo(() => describeDays(period, locale), [period, locale]);
  // The key on ReportTabs also drops the lists opened for the previous period, so just the
  // selected one is rendered for the new days.
  return (
    <>
      <h2>{days}</h2>
      <QueryState query={query} />
      {report && <Figures summary={report.summary} />}
      {report && !hasActivity(report) && <p className="panel">{t('periodReport.noActivity')}</p>}
      {report && hasActivity(report) && (
        <ReportTabs
          key={`${period.from} ${period.to}`}
          projectId={projectId}
          report={report}
          tab={tab}
          onTab={setTab}
        />
      )}
    </>
  );
}

interface TabsProps {
  readonly projectId: string;
  readonly report: PeriodReport;
  readonly tab: ReportTab;
  readonly onTab: (tab: ReportTab) => void;
}

/**
 * The order of the tabs on the screen. The values are also the keys of the report's lists.
 */
const tabs = ['kvz', 'muffen', 'pops'] as const;

/**
 * Lists that have been opened stay mounted behind their tabs, since hundreds of cards take long to remove and
 * render again.
 */
function ReportTabs({ projectId, report, tab, onTab }: TabsProps) {
  const { t } = useTexts();
  // Lists that have been opened, in that order. It only grows while the component is mounted.
  const [drawn, setDrawn] = useState<readonly ReportTab[]>([tab]);
  // Adds a newly selected tab during rendering, and the check stops this from repeating. For
  // example, going from "kvz" to "pops" gives ["kvz", "pops"], so the "muffen" list isn't mounted
  // until someone opens it.
  if (!drawn.includes(tab)) setDrawn([...drawn, tab]);
  return (
    <>
      <div className="period-tabs">
        <FilterTabs
          label={t('periodReport.title')}
          items={tabs.map((value) => ({
            value,
            label: t(`periodReport.tabs.${value}`, { count: report[value].length }),
          }))}
          value={tab}
          onChange={onTab}
        />
      </div>
      {drawn.map((list) => (
        <div key={list} className="period-list" hidden={list !== tab}>
          <ReportList projectId={projectId} report={report} tab={list} />
        </div>
      ))}
    </>
  );
}

/**
 * Relies on the counts in the summary, not on the lengths of the lists. One active object of any
 * kind is enough: 0 + 0 + 1 > 0.
 */
function hasActivity({ summary }: PeriodReport): boolean {
  return summary.activeKvzCount + summary.activeMuffeCount + summary.activePopCount > 0;
}

function Figures({ summary }: Pick<PeriodReport, 'summary'>) {
  const { t, locale } = useTexts();
  // Each entry holds a name, a figure and a hint; `as const` keeps them as tuples for the
  // destructuring below. The names serve as keys, so they have to differ.
  const figures = [
    [t('periodReport.kpi.kvz'), summary.activeKvzCount, t('periodReport.kpi.kvzHint')],
    [
      t('periodReport.kpi.muffen'),
      summary.activeMuffeCount,
      t('periodReport.kpi.splicesSub', { count: summary.totalSplicesDoneInPeriod }),
    ],
    [
      t('periodReport.kpi.pops'),
      summary.activePopCount,
      t('periodReport.kpi.metersSub', {
        meters: formatReading(summary.totalCableMetersInPeriod, locale),
        unit: t('meterUnit'),
      }),
    ],
  ] as const;
  return (
    <dl className="period-figures">
      {figures.map(([name, figure, hint]) => (
        <div key={name} className="panel">
          <dt>{name}</dt>
          <dd>{figure}</dd>
          <dd>
            <small>{hint}</small>
          </dd>
        </div>
      ))}
    </dl>
  );
}
