import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';

/** Where the server keeps a cabinet; its checklist, counts and comments lie below. */
export function kvzPath({ projectId, id }: Pick<KvzDetail, 'projectId' | 'id'>): ApiPath {
  return apiPath`/projects/${projectId}/kvz/${id}`;
}
