import { House } from 'lucide-react';
import { Link } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { SyncControl } from '../../offline/ui/SyncControl.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { LogoutButton } from './LogoutButton.tsx';

interface Props {
  readonly user?: User;
  readonly onLogout?: () => Promise<void>;
}

export function DesktopHeader({ user, onLogout }: Props) {
  const { t } = useTexts();
  return (
    <header className="v-desktop-header">
      <Link to="/home" className="home">
        <House size={20} aria-hidden />
        {t('ui339.home')}
      </Link>
      <SyncControl viewerId={user?.id} />
      {user && (
        <>
          <span>{user.name}</span>
          <span className="badge">{t(user.role === 'ADMIN' ? 'admin' : 'employee')}</span>
        </>
      )}
      {onLogout && <LogoutButton onLogout={onLogout} />}
    </header>
  );
}
