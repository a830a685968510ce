import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { Employee } from '../../core/contracts/accounts.ts';

/** Searches accounts by login, since a login never changes. May also return accounts with a similar login. */
export function accountsQuery(login: string) {
  return readAllQuery(
    queryKeys.employees('all', login),
    apiPath`/company/employees?search=${login}`,
    Employee,
  );
}
