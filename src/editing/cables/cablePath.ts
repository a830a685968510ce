import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { CableConnection } from '../../core/contracts/cables.ts';

/** The path of a cable on the server. The paths of its drum, ends and tubes begin with it. */
export function cablePath({ projectId, id }: Pick<CableConnection, 'projectId' | 'id'>): ApiPath {
  return apiPath`/projects/${projectId}/cables/${id}`;
}
