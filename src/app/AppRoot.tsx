/*
 * Combines the address, the session and the device's offline state into one RootState, and derives
 * the screen and the viewer from it. The order matters: the session comes first, because its last
 * check determines what the device hook is told, and the identity from that hook then enters the
 * state. The providers for offline data and drafts wrap both the sign-in form and the other
 * screens.
 */
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { useLanguageDelivery } from '../admin/settings/useLanguageDelivery.ts';
import { KeepMounted } from '../core/ui/KeepMounted.tsx';
import { DraftStoreProvider } from '../editing/forms/DraftStoreProvider.tsx';
import { useDeviceOfflineState } from '../offline/hooks/useDeviceOfflineState.ts';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';
import { OfflineDataProvider } from '../offline/ui/OfflineDataProvider.tsx';
import {
  chooseScreen,
  findViewer,
  isAwaitingServer,
  isLocalOnly,
  isUnreachable,
  isVerified,
  type RootState,
} from './chooseScreen.ts';
import { withoutTrailingSlash } from './routes/withoutTrailingSlash.ts';
import { ScreenOrNotice } from './ScreenOrNotice.tsx';
import type { SessionKeeper } from './session/createSessionKeeper.ts';
import { draftOwnerOf } from './session/draftOwnerOf.ts';
import { storeLastOwner } from './session/lastOwner.ts';
import { readOfflineUser } from './session/readOfflineUser.ts';
import { SignIn } from './session/SignIn.tsx';
import { useSession } from './session/useSession.ts';

/** Keeps the device's vault in line with the session, and chooses the screen to show. */
export function AppRoot({ keeper }: { readonly keeper: SessionKeeper }) {
  const { pathname, search } = useLocation();
  const offlineLayer = useOfflineLayer();
  const session = useSession(keeper);
  const { isOnline, lastCheck } = session;
  const signIn = {
    serverUser: session.user,
    verified: isVerified({ serverUser: session.user, lastCheck }),
    unreachable: isUnreachable({ isOnline, lastCheck }),
    unauthorized: lastCheck === 'unauthorized',
  };
  // As long as isAwaitingServer holds, the hook gets undefined instead of a sign-in state that may
  // still change.
  const device = useDeviceOfflineState(isAwaitingServer({ isOnline, lastCheck }) ? undefined : signIn);

  // The offline user is judged by the time of this render, so the passing of time alone changes
  // nothing until the next render.
  const state: RootState = {
    path: withoutTrailingSlash(pathname),
    hasQuery: search !== '',
    isOnline,
    serverUser: session.user,
    lastCheck,
    isServerSilent: session.isServerSilent,
    offlineUser: readOfflineUser(device.identity, offlineLayer.getVaultUserId(), Date.now()),
    isBooting: device.booting,
    hasLegacyVault: device.legacy !== undefined,
  };
  const screen = chooseScreen(state);
  const viewer = findViewer(state);
  useLanguageDelivery({
    user: isLocalOnly(state) ? undefined : state.serverUser,
    onUser: session.replaceUser,
  });
  // The server's user takes precedence over the viewer. If there is neither, the drafts have no
  // owner and nothing is stored below.
  const owner = state.serverUser ?? viewer;
  const ownerKey = owner && draftOwnerOf(owner);
  // This only stores an owner and doesn't clear one, so the last owner remains known after signing
  // out.
  useEffect(() => {
    if (ownerKey) storeLastOwner(ownerKey);
  }, [ownerKey]);
  // The keys decide what is remounted. A new owner gets a fresh ScreenOrNotice without the state
  // of the previous one, and a change of signOuts gives a fresh sign-in form without the earlier
  // input.
  return (
    <OfflineDataProvider viewerId={viewer?.id} localOnly={isLocalOnly(state)}>
      <DraftStoreProvider owner={ownerKey}>
        {/* The device's screens replace the sign-in form while there is no network. It then keeps its input. */}
        <KeepMounted
          isAway={screen !== 'sign-in'}
          place={state.serverUser ? 'signed in' : 'signed out'}
          notice={
            <ScreenOrNotice
              key={ownerKey}
              screen={screen}
              user={owner}
              serverUser={state.serverUser}
              session={session}
              device={device}
            />
          }
        >
          <SignIn key={session.signOuts} session={session} />
        </KeepMounted>
      </DraftStoreProvider>
    </OfflineDataProvider>
  );
}
