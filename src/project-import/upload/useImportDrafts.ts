import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ImportDraftList } from '../../core/contracts/projectImports.ts';

/** The company's imports. */
export function useImportDrafts() {
  const { data, error, isFetching, refetch } = useQuery(
    readQuery(queryKeys.projectImports(), apiPath`/project-imports`, ImportDraftList),
  );
  return {
    drafts: data?.items,
    error,
    isFetching,
    /** Gives the list, unless it fails. */
    async reload() {
      const latest = await refetch();
      return latest.isError ? undefined : latest.data?.items;
    },
  };
}
