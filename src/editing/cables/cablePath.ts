import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { CableConnection } from '../../core/contracts/cables.ts';

/** Where the server keeps a cable; its drum, ends and tubes lie below. */
export function cablePath({ projectId, id }: Pick<CableConnection, 'projectId' | 'id'>): ApiPath {
  return apiPath`/projects/${projectId}/cables/${id}`;
}
