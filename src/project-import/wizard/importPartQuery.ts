import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { importPath } from './importPath.ts';

export type ImportPart = 'conflicts' | 'engineering-review' | 'history';
export type ReadPart<Data> = (sessionId: string, signal?: AbortSignal) => Promise<Data>;

/** What an import holds beside its session, in the version that it has now. */
export function importPartQuery<Data>(
  { sessionId, version }: Pick<ImportSession, 'sessionId' | 'version'>,
  part: ImportPart,
  read: ReadPart<Data>,
) {
  return {
    queryKey: queryKeys.importPart(importPath(sessionId, apiPath`/${part}`), version),
    queryFn: ({ signal }: { readonly signal: AbortSignal }) => read(sessionId, signal),
  };
}
