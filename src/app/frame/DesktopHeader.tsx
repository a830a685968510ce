import { House } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { SyncControl } from '../../offline/ui/SyncControl.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { hasStickyNav } from './hasStickyNav.ts';
import { LogoutButton } from './LogoutButton.tsx';
import { StickyNav } from './StickyNav.tsx';

interface Props {
  readonly user?: User;
  readonly onLogout?: () => Promise<void>;
}

/**
 * A single bar with the screen's title and the links back and home, then the state of the queue and the account.
 */
export function DesktopHeader({ user, onLogout }: Props) {
  const { t } = useTexts();
  const { pathname } = useLocation();
  return (
    <header className="v-desktop-header">
      {hasStickyNav(pathname) ? (
        <StickyNav user={user} />
      ) : (
        <Link to="/home" className="home">
          <House size={20} aria-hidden />
          {t('ui339.home')}
        </Link>
      )}
      <SyncControl viewerId={user?.id} />
      {user && (
        <>
          <span className="user">{user.name}</span>
          <span className="badge">{t(user.role === 'ADMIN' ? 'admin' : 'employee')}</span>
        </>
      )}
      {onLogout && <LogoutButton onLogout={onLogout} />}
    </header>
  );
}
