import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';

export function importPath(sessionId: string, below?: ApiPath): ApiPath {
  const path = apiPath`/project-imports/${sessionId}`;
  return below ? joinPaths(path, below) : path;
}
