import { useState } from 'react';
import type { ListedProposal } from '../../core/contracts/documentPlanning.ts';
import type { ListQuery } from '../../core/ui/PagedList.tsx';

const none: readonly ListedProposal[] = [];

/**
 * Returns the proposals of a page, including those that have left it since it was opened. All of them stay in
 * place: if others moved up, the next tap could decide the wrong one.
 */
export function useRetainedProposals(
  { data, isPlaceholderData }: ListQuery<ListedProposal>,
  path: string,
): readonly ListedProposal[] {
  const list = isPlaceholderData ? '' : path;
  const items = data?.items ?? none;
  const [standing, setStanding] = useState({ list, items, rows: items });
  if (standing.list === list && standing.items === items) return standing.rows;

  const former = standing.list === list ? standing.rows : none;
  const now = new Map(items.map((row) => [row.id, row]));
  const formerIds = new Set(former.map(({ id }) => id));
  const rows = [
    ...former.map((row) => now.get(row.id) ?? row),
    ...items.filter(({ id }) => !formerIds.has(id)),
  ];
  setStanding({ list, items, rows });
  return rows;
}
