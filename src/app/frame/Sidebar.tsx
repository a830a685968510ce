/*
 * Renders the side navigation from the shared item lists plus some fixed entries. BOTTOM_NAV_ITEMS
 * is split at index 3: home, tasks and projects come first, and the remainder follows the storage
 * and administration links. Reordering that list therefore changes this menu too. The entries
 * inside the nav go through SidebarLink, which translates the text key and draws the icon.
 */
import { Cloud, HardDrive, Package, Settings, Shield, Users } from 'lucide-react';
import { Link, NavLink } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { BOTTOM_NAV_ITEMS, BROWSE_ITEMS, type NavigationItem } from './navigationItems.ts';

export function Sidebar({ user }: { readonly user?: User }) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  // Even an administrator loses the cloud storage, administration and user links while localOnly
  // is set.
  const canAdminister = user?.role === 'ADMIN' && !localOnly;
  return (
    <aside className="v-sidebar">
      <Link to="/home" className="brand">
        {t('brand')}
      </Link>
      <nav aria-label={t('navigation')}>
        {BOTTOM_NAV_ITEMS.slice(0, 3).map((item) => (
          <SidebarLink key={item.to} {...item} />
        ))}
        <SidebarLink to="/materials" text="materials.title" icon={Package} testId="sidebar-materials-link" />
        <h2>{t('ui339.objects')}</h2>
        {BROWSE_ITEMS.map((item) => (
          <SidebarLink key={item.to} {...item} />
        ))}
        <hr />
        <SidebarLink to="/offline?screen=packages" text="offlineNav.storage" icon={HardDrive} />
        {canAdminister && (
          <>
            <SidebarLink
              to="/cloud-storage"
              text="cloudStorage.title"
              icon={Cloud}
              testId="sidebar-cloud-storage-link"
            />
            <SidebarLink to="/admin" text="ui339.admin" icon={Shield} />
          </>
        )}
        {BOTTOM_NAV_ITEMS.slice(3).map((item) => (
          <SidebarLink key={item.to} {...item} />
        ))}
        <SidebarLink to="/settings" text="settings" icon={Settings} />
        {canAdminister && <SidebarLink to="/users" text="users" icon={Users} />}
      </nav>
    </aside>
  );
}

/**
 * The icon is renamed because JSX reads a lowercase tag as an HTML element, not as a component.
 */
function SidebarLink({ to, text, icon: Icon, testId }: NavigationItem & { readonly testId?: string }) {
  const { t } = useTexts();
  return (
    <NavLink to={to} data-testid={testId}>
      <Icon size={18} aria-hidden />
      {t(text)}
    </NavLink>
  );
}
