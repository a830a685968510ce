import { FileText, HardDrive, History, Settings, Shield } from 'lucide-react';
import type { User } from '../../core/contracts/accounts.ts';
import { MenuList } from '../../core/ui/MenuList.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useTexts } from '../../translations/useTexts.ts';

export function MoreScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  const items = [
    { to: '/offline?screen=packages', label: t('offlineNav.storage'), icon: HardDrive },
    { to: '/settings', label: t('settings'), icon: Settings },
    { to: '/browse/history', label: t('history'), icon: History },
    { to: '/browse/reports', label: t('ui339.categories.reports'), icon: FileText },
  ];
  if (user.role === 'ADMIN' && !localOnly)
    items.push({ to: '/admin', label: t('ui339.admin'), icon: Shield });
  return (
    <>
      <LocalDataBanner />
      <PageHeader title={t('ui339.more')} />
      <MenuList items={items} />
    </>
  );
}
