import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type ActivityEntry, ActivityPage } from '../../core/contracts/history.ts';
import { isNamedByCable, nameLoggedRecord } from '../../core/display/nameListedRecord.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useListFilters } from '../../core/ui/useListFilters.ts';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useProjectCables } from '../cables/useProjectCables.ts';
import { objectRoute } from '../objectRoute.ts';
import { ActivityDetails } from './ActivityDetails.tsx';
import { ACTIVITY_FILTERS, type ActivityFilter, ActivityFilters } from './ActivityFilters.tsx';
import { HistoryRow } from './HistoryRow.tsx';
import { nameAction } from './nameAction.ts';
import { useSeenNames } from './useSeenNames.ts';

interface Props {
  readonly projectId: string;
  /** Fixed filters, set by the page that contains the log. */
  readonly entityId?: string;
  readonly documentId?: string;
}

/** The log of all changes in a project, with filters. */
export function ActivityHistory({ projectId, entityId, documentId }: Props) {
  const { t, tFirst } = useTexts();
  const isPart = entityId !== undefined || documentId !== undefined;
  const { filter, narrow, page, turnTo } = useLogView(isPart);
  const path = withQuery(apiPath`/projects/${projectId}/activity`, {
    page,
    ...describeFilter(filter),
    ...(entityId && { entityId }),
    ...(documentId && { documentId }),
  });
  const activity = useQuery({
    ...readQuery(queryKeys.activity(projectId, path), path, ActivityPage),
    // Always stale, since every write adds an entry.
    staleTime: 0,
    placeholderData: keepPreviousData,
  });
  const cables = useProjectCables(
    projectId,
    activity.data?.items.some(({ object }) => isNamedByCable(object.kind)) ?? false,
  );
  const names = useSeenNames(activity, cables, filter.entityId);

  return (
    <>
      <ActivityFilters filter={filter} hasObject={entityId === undefined} names={names} onChange={narrow} />
      <PagedList
        query={activity}
        page={page}
        onPage={turnTo}
        isNarrowed={Object.values(filter).some(Boolean)}
        empty={<p className="soft">{t('noHistory')}</p>}
      >
        {(entries) => (
          <ul className="panel rows activity">
            {entries.map((entry) => (
              <HistoryRow
                key={entry.id}
                title={nameAction(entry.action, entry.action)}
                person={
                  <button type="button" onClick={() => narrow({ ...filter, actorId: entry.actor.id })}>
                    {entry.actor.name}
                  </button>
                }
                date={entry.createdAt}
                place={
                  <Link to={routeOf(projectId, entry)}>
                    {nameLoggedRecord(
                      entry.object,
                      tFirst([`editing.objects.${entry.object.kind}`]) ?? entry.object.kind,
                      cables,
                    )}
                  </Link>
                }
                details={
                  entry.changes == null && !entry.source?.documentId
                    ? undefined
                    : () => <ActivityDetails projectId={projectId} entry={entry} />
                }
              />
            ))}
          </ul>
        )}
      </PagedList>
    </>
  );
}

/**
 * Returns the filters and the page of the log. They are stored in the address, unless the log is only a part of a
 * page, since the address then describes that page.
 */
function useLogView(isPart: boolean) {
  const [filter, narrow] = useListFilters(ACTIVITY_FILTERS);
  const [page, turnTo] = useListPage();
  const [own, setOwn] = useState<{ filter: ActivityFilter; page: number }>({ filter: {}, page: 1 });
  if (!isPart) return { filter, narrow, page, turnTo };
  return {
    ...own,
    narrow: (next: ActivityFilter) => setOwn({ filter: next, page: 1 }),
    turnTo: (next: number) => setOwn({ ...own, page: next }),
  };
}

/** Converts the filters to query parameters for the server. */
function describeFilter({ from, to, ...filter }: ActivityFilter): Record<string, string> {
  return Object.fromEntries(
    Object.entries({ ...filter, from: toUtc(from), to: toUtc(to) }).flatMap(([name, value]) =>
      value ? [[name, value]] : [],
    ),
  );
}

/** Returns undefined for a time that was cut off with its link. The filter's field is empty then, too. */
function toUtc(time = ''): string | undefined {
  // `Date` reads "202" as the year 202.
  const date = new Date(/T\d\d:\d\d/.test(time) ? time : Number.NaN);
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString();
}

function routeOf(projectId: string, { object, source }: ActivityEntry): string {
  return objectRoute(projectId, { ...object, documentId: source?.documentId });
}
