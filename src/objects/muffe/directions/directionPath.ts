import { type ApiPath, apiPath, joinPaths } from '../../../core/api/apiPath.ts';
import type { MuffeCableWork } from '../../../core/contracts/muffe.ts';
import { muffePath } from '../muffePath.ts';

/**
 * The path of a direction, which belongs to one closure. Its connection belongs to the project: see
 * `connectionPath`.
 */
export function directionPath({ projectId, muffeId, id }: MuffeCableWork): ApiPath {
  return joinPaths(muffePath({ projectId, id: muffeId }), apiPath`/works/${id}`);
}

export function connectionPath({
  projectId,
  connectionId,
}: Pick<MuffeCableWork, 'projectId' | 'connectionId'>): ApiPath {
  return apiPath`/projects/${projectId}/connections/${connectionId}`;
}
