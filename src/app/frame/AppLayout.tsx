import type { ReactNode } from 'react';
import type { User } from '../../core/contracts/accounts.ts';
import { BottomNav } from './BottomNav.tsx';
import { DesktopHeader } from './DesktopHeader.tsx';
import './frame.css';
import { MobileHeader } from './MobileHeader.tsx';
import { Sidebar } from './Sidebar.tsx';
import { StickyNav } from './StickyNav.tsx';

interface Props {
  readonly user?: User;
  readonly onLogout?: () => Promise<void>;
  readonly children: ReactNode;
}

/** The frame around every screen: navigation at the side on a wide window, at the thumb on a narrow one. */
export function AppLayout({ user, onLogout, children }: Props) {
  return (
    <div className="v339">
      <Sidebar user={user} />
      <div className="v-workspace">
        <MobileHeader user={user} onLogout={onLogout} />
        <DesktopHeader user={user} onLogout={onLogout} />
        <StickyNav user={user} />
        <main className="v-content">{children}</main>
        <BottomNav />
      </div>
    </div>
  );
}
