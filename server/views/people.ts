import type { User } from '../../src/core/contracts/accounts.ts';
import type { UserRef } from '../../src/core/contracts/fields.ts';
import type { UserRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';

export function userView(store: Store, user: UserRecord): User {
  return {
    id: user.id,
    login: user.login,
    email: user.email,
    name: user.name,
    role: user.role,
    languageMode: user.languageMode,
    mustChangePassword: user.mustChangePassword,
    organizationId: user.companyId,
    organizationName: store.records.companies.get(user.companyId)?.name ?? '',
  };
}

export function userRef(store: Pick<Store, 'records'>, userId: string): UserRef;
export function userRef(store: Pick<Store, 'records'>, userId: string | null): UserRef | null;
export function userRef(store: Pick<Store, 'records'>, userId: string | null): UserRef | null {
  if (userId === null) return null;
  return { id: userId, name: store.records.users.get(userId)?.name ?? '' };
}
