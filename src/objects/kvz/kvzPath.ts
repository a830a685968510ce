import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';

/** The path of a cabinet. The paths of its checklist, counts and comments begin with it. */
export function kvzPath({ projectId, id }: Pick<KvzDetail, 'projectId' | 'id'>): ApiPath {
  return apiPath`/projects/${projectId}/kvz/${id}`;
}
