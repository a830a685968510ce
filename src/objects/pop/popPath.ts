import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { Pop } from '../../core/contracts/pops.ts';

export type PopPlace = Pick<Pop, 'projectId' | 'id'>;

/** Where the server keeps a POP; its EVS, cables and comments lie below. */
export function popPath({ projectId, id }: PopPlace): ApiPath {
  return apiPath`/projects/${projectId}/pops/${id}`;
}
