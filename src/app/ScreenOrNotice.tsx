import { useState } from 'react';
import type { User } from '../core/contracts/accounts.ts';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { KeepMounted } from '../core/ui/KeepMounted.tsx';
import { isInterim, type Screen } from './chooseScreen.ts';
import type { DeviceState } from './DeviceState.ts';
import { AppLayout } from './frame/AppLayout.tsx';
import { HeldOfflineData } from './HeldOfflineData.tsx';
import { InterimNotice } from './InterimNotice.tsx';
import { ScreenContent } from './ScreenContent.tsx';
import type { Session } from './session/useSession.ts';
import { useSessionSteps } from './session/useSessionSteps.ts';

interface Props {
  readonly screen: Screen;
  /** The user of the shown screens, also while a notice hides them. */
  readonly user: User | undefined;
  readonly serverUser: User | undefined;
  readonly session: Session;
  readonly device: DeviceState;
}

/**
 * Renders the chosen screen in the frame. If only a notice can be shown, such as for a missing connection, the
 * previous screen stays mounted behind it, so that no input is lost.
 */
export function ScreenOrNotice({ screen, user, serverUser, session, device }: Props) {
  const lastScreen = useLastScreen(screen);
  const { signOut, signOutError } = useSessionSteps(session);
  const notice = isInterim(screen) && <InterimNotice screen={screen} device={device} session={session} />;

  if (lastScreen === 'loading') return notice;
  return (
    <AppLayout user={user} onLogout={user && signOut}>
      <ErrorAlert error={signOutError} />
      <KeepMounted isAway={notice !== false} notice={notice}>
        <HeldOfflineData isHeld={notice !== false}>
          <ScreenContent
            screen={lastScreen}
            user={user}
            serverUser={serverUser}
            session={session}
            device={device}
          />
        </HeldOfflineData>
      </KeepMounted>
    </AppLayout>
  );
}

/** Returns the last screen that wasn't only a notice, or the notice if there was no such screen yet. */
function useLastScreen(screen: Screen): Screen {
  const [lastScreen, setLastScreen] = useState(screen);
  if (lastScreen === screen || (isInterim(screen) && !isInterim(lastScreen))) return lastScreen;
  setLastScreen(screen);
  return screen;
}
