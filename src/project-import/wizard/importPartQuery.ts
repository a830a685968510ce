import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { importPath } from './importPath.ts';

export type ImportPart = 'conflicts' | 'engineering-review' | 'history';
export type ReadPart<Data> = (sessionId: string, signal?: AbortSignal) => Promise<Data>;

/** Some changes increment the import's version, others only change the hash of its model. */
type ImportState = Pick<ImportSession, 'sessionId' | 'version' | 'normalizedModelHash'>;

/** Returns the query for data of an import that its session doesn't contain, in the import's current state. */
export function importPartQuery<Data>(
  { sessionId, version, normalizedModelHash }: ImportState,
  part: ImportPart,
  read: ReadPart<Data>,
) {
  return {
    queryKey: queryKeys.importPart(importPath(sessionId, apiPath`/${part}`), version, normalizedModelHash),
    queryFn: ({ signal }: { readonly signal: AbortSignal }) => read(sessionId, signal),
  };
}
