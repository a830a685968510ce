/*
 * Draws a header with a link home, the sync control and, when a logout callback is passed, a
 * logout button. The current path picks the first element: '/home' shows a plain mark, other paths
 * a button that runs the function from useBackNavigation.
 */
import { Cable, ChevronLeft } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { SyncControl } from '../../offline/ui/SyncControl.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { LogoutButton } from './LogoutButton.tsx';
import { useBackNavigation } from './useBackNavigation.ts';

interface Props {
  /**
   * Without a user, the small line under the brand shows a fixed offline text instead of the role,
   * and SyncControl gets no viewer ID.
   */
  readonly user?: User;
  readonly onLogout?: () => Promise<void>;
}

export function MobileHeader({ user, onLogout }: Props) {
  const { t } = useTexts();
  const { pathname } = useLocation();
  const goBack = useBackNavigation();
  return (
    <header className="v-mobile-header">
      {pathname === '/home' ? (
        <span className="mark">
          <Cable size={26} aria-hidden />
        </span>
      ) : (
        <button type="button" className="icon" aria-label={t('screenNav.back')} onClick={goBack}>
          <ChevronLeft size={24} aria-hidden />
        </button>
      )}
      <Link to="/home" className="name">
        {t('brand')}
        <small>{user ? t(user.role === 'ADMIN' ? 'admin' : 'employee') : t('offlineField.title')}</small>
      </Link>
      <SyncControl viewerId={user?.id} />
      {onLogout && <LogoutButton onLogout={onLogout} />}
    </header>
  );
}
