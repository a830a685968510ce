import { type ReactNode, useRef } from 'react';
import type { User } from '../../core/contracts/accounts.ts';
import { useIsWide } from '../../core/platform/useIsWide.ts';
import { showWholeText } from '../../core/ui/showWholeText.ts';
import { BottomNav } from './BottomNav.tsx';
import { ContentLink } from './ContentLink.tsx';
import { DesktopHeader } from './DesktopHeader.tsx';
import './frame.css';
import { MobileHeader } from './MobileHeader.tsx';
import { ScreenName } from './ScreenName.tsx';
import { Sidebar } from './Sidebar.tsx';
import { StickyNav } from './StickyNav.tsx';

interface Props {
  readonly user?: User;
  readonly onLogout?: () => Promise<void>;
  readonly children: ReactNode;
}

/**
 * The frame around all screens except the sign-in form. The navigation is in a sidebar on wide windows and at the
 * bottom on narrow ones.
 */
export function AppLayout({ user, onLogout, children }: Props) {
  const isWide = useIsWide();
  const content = useRef<HTMLElement>(null);
  const Header = isWide ? DesktopHeader : MobileHeader;
  return (
    <div className="v339">
      <ContentLink content={content} />
      <ScreenName content={content} />
      {isWide && <Sidebar user={user} />}
      <div className="v-workspace">
        <Header user={user} onLogout={onLogout} />
        {!isWide && <StickyNav user={user} />}
        <main id="content" ref={content} className="v-content" onFocus={showWholeText}>
          {children}
        </main>
        {!isWide && <BottomNav />}
      </div>
    </div>
  );
}
