import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { Muffe } from '../../core/contracts/muffe.ts';

/** The path of a closure. The paths of its checklist, directions and comments begin with it. */
export function muffePath({ projectId, id }: Pick<Muffe, 'projectId' | 'id'>): ApiPath {
  return apiPath`/projects/${projectId}/muffen/${id}`;
}
