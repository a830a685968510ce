import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { Pop } from '../../core/contracts/pops.ts';

export type PopPlace = Pick<Pop, 'projectId' | 'id'>;

/** The path of a POP. The paths of its EVS, cables and comments begin with it. */
export function popPath({ projectId, id }: PopPlace): ApiPath {
  return apiPath`/projects/${projectId}/pops/${id}`;
}
