import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { Employee } from '../../core/contracts/accounts.ts';

/** All accounts that bear this login, or one like it: whatever else is changed in one, it stays among them. */
export function accountsQuery(login: string) {
  return readAllQuery(
    queryKeys.employees('all', login),
    apiPath`/company/employees?search=${login}`,
    Employee,
  );
}
