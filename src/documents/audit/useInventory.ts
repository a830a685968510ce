import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { InventoryPage } from '../../core/contracts/projectAudit.ts';
import { searchByMark } from '../../editing/cables/searchByMark.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { auditPath, type InventoryKind } from './auditPaths.ts';
import { auditQuery } from './auditQuery.ts';

/** Returns a page of a project's objects of one kind, and all cables to name them. */
export function useInventory(projectId: string, kind: InventoryKind, page: number, search: string) {
  const isCable = kind === 'CableConnection';
  const cables = useProjectCables(projectId, isCable);
  const path = withQuery(auditPath(projectId, apiPath`/inventory`), {
    kind,
    page,
    search: isCable ? searchByMark(search, cables) : search,
  });
  const query = useQuery({
    ...auditQuery(projectId, path, InventoryPage),
    placeholderData: keepPreviousData,
  });
  return { query, cables };
}
