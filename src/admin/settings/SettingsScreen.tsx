/*
 * Shows the tabs of the settings and the panel of the chosen one. The address and the role
 * determine the first tab through `chooseSettingsTab`; after that, the local state decides.
 * Changes to the user's preferences travel up through `onUser`.
 */
import { Building2, UserRound, Users } from 'lucide-react';
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { EmployeesPanel } from '../accounts/EmployeesPanel.tsx';
import '../admin.css';
import { AccountTab } from './AccountTab.tsx';
import { CompanyTab } from './CompanyTab.tsx';
import { chooseSettingsTab } from './chooseSettingsTab.ts';

interface Props {
  readonly user: User;
  /** Called with the user that the server returns after a change of the preferences. */
  readonly onUser: (user: User) => void;
}

export function SettingsScreen({ user, onUser }: Props) {
  const { t } = useTexts();
  const [parameters] = useSearchParams();
  // The initializer runs only on the first render. A later change of the address doesn't switch
  // the tab while this screen stays mounted, and choosing a tab doesn't change the address.
  const [tab, setTab] = useState(() => chooseSettingsTab(parameters.get('tab'), user.role));
  // Checked for both the tab and its panel, so the company panel also disappears if the role
  // changes while it is open.
  const isAdmin = user.role === 'ADMIN';
  return (
    <>
      <PageHeader eyebrow={t('account')} title={t('settings')} />
      <FilterTabs
        label={t('settings')}
        items={[
          { value: 'account', label: t('companyAccounts.tabAccount'), icon: UserRound },
          { value: 'employees', label: t('companyAccounts.tabEmployees'), icon: Users },
          ...(isAdmin
            ? [{ value: 'company', label: t('companyAccounts.tabCompany'), icon: Building2 } as const]
            : []),
        ]}
        value={tab}
        onChange={setTab}
      />
      {tab === 'account' && <AccountTab user={user} onUser={onUser} />}
      {tab === 'employees' && <EmployeesPanel user={user} />}
      {tab === 'company' && isAdmin && <CompanyTab user={user} />}
    </>
  );
}
