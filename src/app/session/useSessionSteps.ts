import { useContext, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import type { AuthSession } from '../../core/contracts/accounts.ts';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { draftOwnerOf } from './draftOwnerOf.ts';
import { readLastOwner } from './lastOwner.ts';
import type { Session } from './useSession.ts';

/** Signs the user in and out, and navigates to the page that should follow. */
export function useSessionSteps(session: Session) {
  const { pathname, state } = useLocation();
  const navigate = useNavigate();
  const { unsavedChanges } = useContext(LeaveGuardContext);
  const drafts = useContext(DraftStoreContext);
  const [signOutError, setSignOutError] = useState<unknown>();

  async function signIn(started: AuthSession): Promise<void> {
    // After an unexpected end of the session, the same user returns to the previous page. Links to the sign-in form
    // pass the previous page's address as the location's state.
    const isBack = (drafts?.owner ?? readLastOwner()) === draftOwnerOf(started.user);
    await session.begin(started);
    const address = isBack && typeof state === 'string' ? state : '/home';
    if (isBack && address === '/home' && pathname !== '/login') return;
    // Synchronously, since `chooseScreen` would otherwise redirect from "/login" to the home screen first.
    navigate(address, { replace: true, flushSync: true });
  }

  async function signOut(): Promise<void> {
    setSignOutError(undefined);
    try {
      const hasEnded = await session.signOut();
      if (!hasEnded) return;
      // Also discards input typed during the sign-out: the user has already agreed to lose unsaved input.
      unsavedChanges.forget();
      drafts?.store.clear();
      drafts?.dirty.clear();
      navigate('/login', { replace: true });
    } catch (error) {
      setSignOutError(error);
    }
  }

  return { signIn, signOut, signOutError } as const;
}
