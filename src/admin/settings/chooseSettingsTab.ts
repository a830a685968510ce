import type { UserRole } from '../../core/contracts/accounts.ts';

export type SettingsTab = 'account' | 'employees' | 'company';

/** Returns the tab that the address requests, or the account tab if the role doesn't allow that one. */
export function chooseSettingsTab(asked: string | null, role: UserRole): SettingsTab {
  if (asked === 'company' && role === 'ADMIN') return 'company';
  return asked === 'employees' ? 'employees' : 'account';
}
