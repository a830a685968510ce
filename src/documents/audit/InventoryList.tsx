import { PagedList } from '../../core/ui/PagedList.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import type { InventoryKind } from './auditPaths.ts';
import { InventoryCard } from './InventoryCard.tsx';
import { useInventory } from './useInventory.ts';

interface Props {
  readonly projectId: string;
  readonly kind: InventoryKind;
}

/** Lists the objects of one kind, each with its known and its missing data. */
export function InventoryList({ projectId, kind }: Props) {
  const [search, setSearch] = useSearchParamState('search');
  const [page, setPage] = useListPage();
  const { query } = useInventory(projectId, kind, page, search);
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
