import { type ApiPath, apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import type { UserRole } from '../../core/contracts/accounts.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { Evs } from '../../core/contracts/pops.ts';
import { type PopPlace, popPath } from './popPath.ts';

interface Wanted {
  readonly search?: string;
  readonly page: number;
}

const EvsPage = pageOf(Evs);

/** One page of a POP's EVS. Crews only see those that the approved plan uses. */
export function evsListQuery(pop: PopPlace, role: UserRole, { search = '', page }: Wanted) {
  const path = evsPath(pop, role, { search, page });
  return readQuery(queryKeys.reziz('evsList', pop.id, search, page), path, EvsPage);
}

export function evsPath(pop: PopPlace, role: UserRole, wanted: Partial<Wanted>): ApiPath {
  const path = joinPaths(popPath(pop), apiPath`/evs`);
  return withQuery(path, { usedOnly: role === 'EMPLOYEE', ...wanted });
}
