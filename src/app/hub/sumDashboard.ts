import type { DashboardRow } from './useDashboard.ts';

/**
 * Adds up the counts of all projects, including archived ones. Undefined if the summary of any project is missing.
 */
export function sumDashboard(rows: readonly Pick<DashboardRow, 'summary'>[]) {
  const figures = { objects: 0, active: 0, completed: 0 };
  for (const { summary } of rows) {
    if (!summary) return undefined;
    for (const { total } of Object.values(summary.objectCounts)) figures.objects += total;
    figures.active += summary.counts.ACTIVE ?? 0;
    figures.completed += summary.counts.COMPLETED ?? 0;
  }
  return figures;
}
