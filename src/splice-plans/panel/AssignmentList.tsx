import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import type { z } from 'zod';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { steadyPoll } from '../../core/api/polls.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type ListPage, PagedList } from '../../core/ui/PagedList.tsx';
import { SettledSearchField } from '../../core/ui/SettledSearchField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { PlanKindEntry } from '../planKinds.ts';
import type { SplicePlan } from './planParts.ts';
import { type Splice, useStandingSplices } from './useStandingSplices.ts';

interface Props<Row> {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly projectId: string;
  readonly plan: SplicePlan;
  readonly contract: z.ZodType<ListPage<Row>>;
  readonly hasSearch?: boolean;
  readonly children: (rows: readonly Row[]) => ReactNode;
}

/** The splices of a plan as of a few seconds ago, page by page, all or those that are still open. */
export function AssignmentList<Row extends Splice>(props: Props<Row>) {
  const { kind, projectId, plan, contract, hasSearch = false, children } = props;
  const { t } = useTexts();
  const [choice, setChoice] = useState({ page: 1, remaining: false, search: '' });
  const { page, remaining, search } = choice;
  const choose = (change: Partial<typeof choice>) => setChoice((last) => ({ ...last, page: 1, ...change }));

  const path = joinPaths(kind.planPath(projectId, plan.id), apiPath`/assignments`);
  const query = useQuery({
    ...readQuery(
      queryKeys.reziz(kind.topics.assignments, plan.id, page, String(remaining), search),
      withQuery(path, { page, remaining, search: search || undefined }),
      contract,
    ),
    ...steadyPoll,
    placeholderData: keepPreviousData,
  });
  const { data, isPlaceholderData } = query;
  const standing = useStandingSplices(isPlaceholderData ? undefined : data?.items, JSON.stringify(choice));
  const items = remaining && plan.active ? standing : (data?.items ?? []);

  return (
    <section className="splice-list">
      <div className="list-tools">
        {hasSearch && <SettledSearchField value={search} onChange={(text) => choose({ search: text })} />}
        <label>
          <input
            type="checkbox"
            checked={remaining}
            onChange={({ target }) => choose({ remaining: target.checked })}
          />
          {t('reziz.onlyRemaining')}
        </label>
      </div>
      <PagedList
        query={{
          data: data && { items, total: Math.max(data.total, items.length) },
          isPlaceholderData,
          error: query.error,
          refetch: query.refetch,
          // Read only after a failure, else each turn of the poll would draw the list anew.
          get isFetching() {
            return query.isFetching;
          },
        }}
        page={page}
        onPage={(next) => choose({ page: next })}
      >
        {children}
      </PagedList>
    </section>
  );
}
