import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { importPath } from './importPath.ts';

export type ImportPart = 'conflicts' | 'engineering-review' | 'history';
export type ReadPart<Data> = (sessionId: string, signal?: AbortSignal) => Promise<Data>;

/** Some changes count the version of an import, others are told by its model alone. */
type ImportState = Pick<ImportSession, 'sessionId' | 'version' | 'normalizedModelHash'>;

/** What an import holds beside its session, in the state that it has now. */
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
