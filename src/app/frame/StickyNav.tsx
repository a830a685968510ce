/*
 * Renders a navigation bar on the screens that hasStickyNav allows. The pathname drives both that
 * decision and the title from screenTitle, while the back button uses the shared back navigation.
 * ConnectionPill combines the network state, the local-only mode and the viewer's queue into one
 * status.
 */
import { ArrowLeft, House, Wifi, WifiOff } from 'lucide-react';
import { useId } from 'react';
import { Link, useLocation } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useQueueStatus } from '../../offline/hooks/useQueueStatus.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { hasStickyNav } from './hasStickyNav.ts';
import { screenTitle } from './screenTitle.ts';
import { useBackNavigation } from './useBackNavigation.ts';

/** Shows the screen's title, the links back and home, and whether the server is reachable. */
export function StickyNav({ user }: { readonly user?: User }) {
  const { t } = useTexts();
  const { pathname } = useLocation();
  // Links the nav to the title span through aria-labelledby, so the landmark is announced with the
  // screen's title.
  const titleId = useId();
  const goBack = useBackNavigation();
  // This return has to stay below the hooks: React needs the same hooks to run in the same order
  // when the path changes between screens with and without the bar.
  if (!hasStickyNav(pathname)) return null;
  return (
    <nav className="nrv-sticky-nav" aria-labelledby={titleId}>
      <button type="button" className="icon" onClick={goBack} data-testid="nav-back-btn">
        <ArrowLeft size={22} aria-hidden />
        <span className="text">{t('screenNav.back')}</span>
      </button>
      <Link to="/home" className="button icon" data-testid="nav-home-btn">
        <House size={22} aria-hidden />
        <span className="text">{t('screenNav.home')}</span>
      </Link>
      <span id={titleId} className="title" data-testid="nav-screen-title">
        {screenTitle(pathname)}
      </span>
      <ConnectionPill viewerId={user?.id} />
    </nav>
  );
}

function ConnectionPill({ viewerId }: { readonly viewerId?: string }) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  // useIsOnline() must stay the left operand. After !localOnly, the short circuit would skip the
  // hook in some renders and break the hook order.
  const isOnline = useIsOnline() && !localOnly;
  // The count is shown only above 0, whether online or offline.
  const { pending } = useQueueStatus(viewerId).summary;
  const Icon = isOnline ? Wifi : WifiOff;
  return (
    <span
      role="status"
      className={`nrv-conn-pill ${isOnline ? 'is-online' : 'is-offline'} ${pending > 0 ? 'has-pending' : ''}`}
      data-testid="nav-connection-status"
    >
      <Icon size={16} aria-hidden />
      {t(isOnline ? 'screenNav.online' : 'screenNav.offline')}
      {pending > 0 && <span className="nrv-conn-queue">{pending}</span>}
    </span>
  );
}
