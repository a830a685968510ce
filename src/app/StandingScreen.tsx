import { useState } from 'react';
import type { User } from '../core/contracts/accounts.ts';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { KeptWhileAway } from '../core/ui/KeptWhileAway.tsx';
import { isInterim, type Screen } from './chooseScreen.ts';
import type { DeviceState } from './DeviceState.ts';
import { AppLayout } from './frame/AppLayout.tsx';
import { HeldOfflineData } from './HeldOfflineData.tsx';
import { InterimNotice } from './InterimNotice.tsx';
import { ScreenContent } from './ScreenContent.tsx';
import { LoginScreen } from './session/LoginScreen.tsx';
import type { Session } from './session/useSession.ts';
import { useSessionSteps } from './session/useSessionSteps.ts';

interface Props {
  readonly screen: Screen;
  /** Whom the screens work for, or whose screens wait for the server. */
  readonly user: User | undefined;
  readonly serverUser: User | undefined;
  readonly session: Session;
  readonly device: DeviceState;
}

/**
 * Draws the chosen screen in its frame. While the server is away from a screen that needs it, a notice stands in the
 * frame and the screen waits behind it with everything typed.
 */
export function StandingScreen({ screen, user, serverUser, session, device }: Props) {
  const standing = useStanding(screen);
  const { signIn, signOut, signOutError } = useSessionSteps(session);
  const notice = isInterim(screen) && <InterimNotice screen={screen} device={device} session={session} />;

  if (standing === 'sign-in') {
    return (
      <KeptWhileAway isAway={notice !== false} notice={<AppLayout>{notice}</AppLayout>}>
        <LoginScreen onAuth={signIn} />
      </KeptWhileAway>
    );
  }
  if (standing === 'loading') return notice;
  return (
    <AppLayout user={user} onLogout={user && signOut}>
      <ErrorAlert error={signOutError} />
      <KeptWhileAway isAway={notice !== false} notice={notice}>
        <HeldOfflineData isHeld={notice !== false}>
          <ScreenContent
            screen={standing}
            user={user}
            serverUser={serverUser}
            session={session}
            device={device}
          />
        </HeldOfflineData>
      </KeptWhileAway>
    </AppLayout>
  );
}

/** The last screen that was more than a notice, or the notice itself while there has been none. */
function useStanding(screen: Screen): Screen {
  const [standing, setStanding] = useState(screen);
  if (standing === screen || (isInterim(screen) && !isInterim(standing))) return standing;
  setStanding(screen);
  return screen;
}
