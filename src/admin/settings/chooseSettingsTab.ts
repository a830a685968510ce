import type { UserRole } from '../../core/contracts/accounts.ts';

export type SettingsTab = 'account' | 'employees' | 'company';

/** The tab that the address asks for, as far as the role allows it. */
export function chooseSettingsTab(asked: string | null, role: UserRole): SettingsTab {
  if (asked === 'company' && role === 'ADMIN') return 'company';
  return asked === 'employees' ? 'employees' : 'account';
}
