import { type ApiPath, apiPath, joinPaths } from '../../../core/api/apiPath.ts';
import type { MuffeCableWork } from '../../../core/contracts/muffe.ts';
import { muffePath } from '../muffePath.ts';

/** A direction belongs to one closure; the connection that it is an end of, to the project. */
export function directionPath({ projectId, muffeId, id }: MuffeCableWork): ApiPath {
  return joinPaths(muffePath({ projectId, id: muffeId }), apiPath`/works/${id}`);
}

export function connectionPath({
  projectId,
  connectionId,
}: Pick<MuffeCableWork, 'projectId' | 'connectionId'>): ApiPath {
  return apiPath`/projects/${projectId}/connections/${connectionId}`;
}
