import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ImportDraftList } from '../../core/contracts/projectImports.ts';

/** All imports of the company. */
export const importDraftsQuery = readQuery(
  queryKeys.projectImports(),
  apiPath`/project-imports`,
  ImportDraftList,
);
