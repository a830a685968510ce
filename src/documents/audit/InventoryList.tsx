import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { InventoryPage } from '../../core/contracts/projectAudit.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { auditPath, type InventoryKind } from './auditPaths.ts';
import { auditQuery } from './auditQuery.ts';
import { InventoryCard } from './InventoryCard.tsx';

interface Props {
  readonly projectId: string;
  readonly kind: InventoryKind;
}

/** Lists the objects of one kind, each with its known and its missing data. */
export function InventoryList({ projectId, kind }: Props) {
  const [search, setSearch] = useSearchParamState('search');
  const [page, setPage] = useListPage();
  const path = withQuery(auditPath(projectId, apiPath`/inventory`), { kind, page, search });
  const query = useQuery({
    ...auditQuery(projectId, path, InventoryPage),
    placeholderData: keepPreviousData,
  });
  return (
    <PagedList query={query} page={page} onPage={setPage} search={{ value: search, onChange: setSearch }}>
      {(items) => (
        <ul className="plan-cards">
          {items.map((item) => (
            <InventoryCard key={item.id} projectId={projectId} kind={kind} item={item} />
          ))}
        </ul>
      )}
    </PagedList>
  );
}
