import { useState } from 'react';
import type { SpliceProgress } from '../../core/contracts/splicePlans.ts';

export interface Splice {
  readonly id: string;
  readonly progress: SpliceProgress;
}

/**
 * The open splices of a plan in force, with those that have been finished since the list showed: a line that moved up
 * under the thumb would get the next tick. `list` names the page and what it is narrowed by; while the next one loads,
 * the former stays.
 */
export function useStandingSplices<Row extends Splice>(
  open: readonly Row[] | undefined,
  list: string,
): readonly Row[] {
  const [shown, setShown] = useState({ list, open, rows: open ?? [] });
  if (open === undefined || open === shown.open) return shown.rows;
  const rows = shown.list === list ? keepFinished(shown.rows, open) : open;
  setShown({ list, open, rows });
  return rows;
}

export function keepFinished<Row extends Splice>(
  shown: readonly Row[],
  open: readonly Row[],
): readonly Row[] {
  const openById = new Map(open.map((row) => [row.id, row]));
  const shownIds = new Set(shown.map(({ id }) => id));
  const standing = shown.map((row) => openById.get(row.id) ?? finish(row));
  return [...standing, ...open.filter(({ id }) => !shownIds.has(id))];
}

/** The server no longer lists it among the open ones: somebody has ticked it. */
function finish<Row extends Splice>(row: Row): Row {
  const { completed, version } = row.progress;
  return completed ? row : { ...row, progress: { ...row.progress, completed: true, version: version + 1 } };
}
