import { type Location, Navigate, ScrollRestoration, useLocation } from 'react-router';
import type { User } from '../core/contracts/accounts.ts';
import { LeftOutNote } from '../core/ui/LeftOutNote.tsx';
import { LoadingIndicator } from '../core/ui/LoadingIndicator.tsx';
import { LateRecords } from '../editing/writing/LateRecords.tsx';
import { PreparationStatus } from '../offline/ui/PreparationStatus.tsx';
import { VaultMigrationForm } from '../offline/ui/VaultMigrationForm.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { CrashBoundary } from './CrashBoundary.tsx';
import type { Screen } from './chooseScreen.ts';
import { DeviceNotices } from './DeviceNotices.tsx';
import { DevicePreparation } from './DevicePreparation.tsx';
import type { DeviceState } from './DeviceState.ts';
import { HomeScreen } from './hub/HomeScreen.tsx';
import { OfflineCapableRoutes, OfflineFieldWorkspace, OnlineRoutes } from './routes/furtherScreens.ts';
import { StorageLossNotice } from './StorageLossNotice.tsx';
import type { Session } from './session/useSession.ts';

interface Props {
  readonly screen: Screen;
  readonly user: User | undefined;
  readonly serverUser: User | undefined;
  readonly session: Session;
  readonly device: DeviceState;
}

/** The content of the frame: the chosen screen and the notices around it. */
export function ScreenContent(props: Props) {
  const { user } = props;
  const location = useLocation();
  return (
    <>
      {/* A new page starts at the top. Going back restores the scroll position. */}
      <ScrollRestoration getKey={placeOf} />
      <StorageLossNotice />
      <LateRecords userId={user?.id} />
      <CrashBoundary address={location.pathname}>{drawScreen(props, location)}</CrashBoundary>
      <LeftOutNote />
    </>
  );
}

/**
 * Returns the key of a scroll position. After every page load, the first location has the key "default", so its
 * address is used instead.
 */
function placeOf({ key, pathname, search }: Location): string {
  return key === 'default' ? pathname + search : key;
}

function drawScreen({ screen, user, serverUser, session, device }: Props, { pathname, state }: Location) {
  // `state` contains the address to return to after signing in (see `useSessionSteps`). It is passed on, since the
  // session may turn out to have ended.
  if (screen === 'home redirect') return <Navigate to="/home" replace state={state} />;
  if (screen === 'migration') return <Migration device={device} />;
  if (screen === 'field work') return <FieldWork user={user} device={device} />;
  if (screen === 'offline-capable table' && user) {
    return (
      <>
        <DeviceNotices session={session} device={device} />
        {pathname === '/home' ? (
          <HomeScreen user={user} />
        ) : (
          <OfflineCapableRoutes viewer={user} serverUser={serverUser} onUser={session.replaceUser} />
        )}
        <DevicePreparation user={user} session={session} device={device} />
      </>
    );
  }
  if (screen === 'online table' && serverUser) {
    return (
      <>
        <DeviceNotices session={session} device={device} />
        <OnlineRoutes user={serverUser} />
        <DevicePreparation user={serverUser} session={session} device={device} />
      </>
    );
  }
  return null;
}

/** Also shown when nobody is signed in: the open vault determines the content. */
function FieldWork({ user, device }: Pick<Props, 'user' | 'device'>) {
  const { t } = useTexts();
  return (
    <>
      {device.isClockBehind && <p className="work-warning">{t('deviceOffline.clockBehind')}</p>}
      {device.legacy ? (
        <Migration device={device} />
      ) : device.booting ? (
        <LoadingIndicator />
      ) : (
        <OfflineFieldWorkspace key={user?.id} user={user} />
      )}
      <div className="page-end">{!device.booting && <PreparationStatus viewerId={user?.id} />}</div>
    </>
  );
}

function Migration({ device }: Pick<Props, 'device'>) {
  return device.legacy && <VaultMigrationForm userId={device.legacy} />;
}
