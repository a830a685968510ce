import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { Muffe } from '../../core/contracts/muffe.ts';

/** Where the server keeps a closure; its checklist, directions and comments lie below. */
export function muffePath({ projectId, id }: Pick<Muffe, 'projectId' | 'id'>): ApiPath {
  return apiPath`/projects/${projectId}/muffen/${id}`;
}
