import type { ReactNode } from 'react';
import type { z } from 'zod';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { type ListPage, PagedList } from '../../core/ui/PagedList.tsx';
import { searchByMark } from '../../editing/cables/searchByMark.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { PlanKindEntry } from '../planKinds.ts';
import type { SplicePlan } from './planParts.ts';
import { useAskedPage } from './useAskedPage.ts';
import { type Splice, useListedSplices } from './useListedSplices.ts';

interface Props<Row> {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly projectId: string;
  readonly plan: SplicePlan;
  readonly contract: z.ZodType<ListPage<Row>>;
  readonly hasSearch?: boolean;
  readonly children: (rows: readonly Row[]) => ReactNode;
}

/** The splices of a plan: all of them, or only those that are still open. */
export function AssignmentList<Row extends Splice>(props: Props<Row>) {
  const { kind, projectId, plan, contract, hasSearch = false, children } = props;
  const { t } = useTexts();
  const path = joinPaths(kind.planPath(projectId, plan.id), apiPath`/assignments`);
  const cables = useProjectCables(projectId, hasSearch);
  const { choice, narrow, turnTo, list } = useListedSplices({
    topic: kind.topics.assignments,
    plan,
    contract,
    fetchPage: ({ page, remaining, search }, signal) =>
      apiFetch(withQuery(path, { page, remaining, search: searchByMark(search, cables) || undefined }), {
        signal,
      }),
  });
  useAskedPage(list, choice.page, turnTo);
  return (
    <section className="splice-list">
      <div className="list-tools">
        {hasSearch && (
          <DebouncedSearchField value={choice.search} onChange={(search) => narrow({ search })} />
        )}
        <label>
          <input
            type="checkbox"
            checked={choice.remaining}
            onChange={({ target }) => narrow({ remaining: target.checked })}
          />
          {t('reziz.onlyRemaining')}
        </label>
      </div>
      {!plan.active && Boolean(list.data?.total) && <p className="soft">{t('errors.PLAN_NOT_ACTIVE')}</p>}
      <PagedList
        query={list}
        page={choice.page}
        onPage={turnTo}
        isNarrowed={choice.search !== '' || choice.remaining}
      >
        {children}
      </PagedList>
    </section>
  );
}
