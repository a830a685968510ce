import type { DashboardRow } from './useDashboard.ts';

const MOST_ROWS = 6;

type Row = Pick<DashboardRow, 'summary'> & { readonly project: Pick<DashboardRow['project'], 'status'> };

/** A long list begins with the projects that are being worked on; both parts keep its order. */
export function selectForHome<Shown extends Row>(rows: readonly Shown[]) {
  // One or two more need no further tap.
  if (rows.length <= MOST_ROWS + 2) return { first: rows, further: [] };
  const chosen = new Set(rows.toSorted((a, b) => rankOf(a) - rankOf(b)).slice(0, MOST_ROWS));
  return {
    first: rows.filter((row) => chosen.has(row)),
    further: rows.filter((row) => !chosen.has(row)),
  };
}

function rankOf({ project, summary }: Row): number {
  if (project.status === 'ARCHIVED') return 3;
  const percent = summary?.overall.percent ?? 0;
  if (percent >= 100) return 2;
  return percent > 0 || (summary?.counts.ACTIVE ?? 0) > 0 ? 0 : 1;
}
