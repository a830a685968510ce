import { useMemo } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useListFilters } from '../../core/ui/useListFilters.ts';
import { useListPage } from '../../core/ui/useListPage.ts';
import { BoardCard } from './BoardCard.tsx';
import { BoardFilters } from './BoardFilters.tsx';
import { BoardHead, BoardNews } from './BoardSummary.tsx';
import { buildBoardRows } from './buildBoardRows.ts';
import { useBoardWrites } from './useBoardWrites.ts';
import { useRetainedObjects } from './useRetainedObjects.ts';
import { useUnlistedObjects } from './useUnlistedObjects.ts';
import { BOARD_FILTERS, useWorkBoard, useWorkPeople } from './useWorkBoard.ts';
import './work.css';

interface Props {
  readonly projectId: string;
  readonly user: User;
}

const NOT_FOUND = new ApiError(404, 'NOT_FOUND');
const NONE: readonly WorkObject[] = [];

/** The work board of a project: its objects, their progress, and to whom they are assigned. */
export function WorkBoard({ projectId, user }: Props) {
  const isOnline = useIsOnline();
  const [filters, setFilters] = useListFilters(BOARD_FILTERS);
  const [page, setPage] = useListPage();
  const { query, isClosed, work, list } = useWorkBoard(projectId, user, filters, page);
  const people = useWorkPeople(projectId);
  const { held, change, error } = useBoardWrites(projectId, list);
  const listed = work?.objects ?? NONE;
  // False while the board still shows cached data or the result of the previous filter.
  const hasAnswer = query.data !== undefined && query.isFetchedAfterMount;
  const retained = useRetainedObjects({ list: `${list} ${hasAnswer}`, readAt: query.dataUpdatedAt, listed });
  const carriedOff = useUnlistedObjects(projectId, retained, listed);
  const rows = useMemo(
    () => buildBoardRows(retained, [...listed, ...carriedOff], held),
    [retained, listed, carriedOff, held],
  );
  const { sort: _sort, ...narrowing } = filters;
  const isNarrowed = Object.keys(narrowing).length > 0;
  if (isClosed) return <ErrorAlert error={NOT_FOUND} />;
  if (!work) return <QueryState query={query} />;

  return (
    <>
      <BoardHead work={work} query={query} projectId={projectId} />
      {error !== null && (
        <div className="write-error">
          <ErrorAlert error={error} />
        </div>
      )}
      <BoardFilters
        filters={filters}
        states={Object.keys(work.counts)}
        people={people}
        onChange={setFilters}
      />
      <ul className="board" aria-busy={query.isPending}>
        {rows.map(({ object, isCurrent, isSaving }) => (
          <BoardCard
            key={object.id}
            projectId={projectId}
            object={object}
            user={user}
            people={people}
            canChange={isCurrent && isOnline && !isSaving}
            isOffered={isCurrent}
            isSaving={isSaving}
            onChange={change}
          />
        ))}
      </ul>
      {rows.length === 0 && <EmptyState isNarrowed={isNarrowed} />}
      <Pagination
        page={page}
        total={work.total ?? rows.length}
        onPage={setPage}
        isEmpty={hasAnswer && rows.length === 0}
      />
      <BoardNews work={work} projectId={projectId} />
    </>
  );
}
