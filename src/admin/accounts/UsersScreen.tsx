import type { User } from '../../core/contracts/accounts.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { EmployeesPanel } from './EmployeesPanel.tsx';

export function UsersScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  return (
    <>
      <PageHeader
        eyebrow={user.organizationName || t('workspace')}
        title={t('companyAccounts.tabEmployees')}
        description={t('usersIntro')}
      />
      <EmployeesPanel user={user} />
    </>
  );
}
