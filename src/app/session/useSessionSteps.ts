import { useContext, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import type { AuthSession } from '../../core/contracts/accounts.ts';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { draftOwnerOf } from './draftOwnerOf.ts';
import { readLastOwner } from './lastOwner.ts';
import type { Session } from './useSession.ts';

/** Signing in and out, with where the user finds himself afterwards. */
export function useSessionSteps(session: Session) {
  const { pathname, state } = useLocation();
  const navigate = useNavigate();
  const { unsavedChanges } = useContext(LeaveGuardContext);
  const drafts = useContext(DraftStoreContext);
  const [signOutError, setSignOutError] = useState<unknown>();

  async function signIn(started: AuthSession): Promise<void> {
    // Whoever was only turned out goes on where he was. A link to this form brings that address along.
    const isBack = (drafts?.owner ?? readLastOwner()) === draftOwnerOf(started.user);
    await session.begin(started);
    const address = isBack && typeof state === 'string' ? state : '/home';
    if (isBack && address === '/home' && pathname !== '/login') return;
    // At once, before the screens of the session lead home from this form.
    navigate(address, { replace: true, flushSync: true });
  }

  async function signOut(): Promise<void> {
    setSignOutError(undefined);
    try {
      const hasEnded = await session.signOut();
      if (!hasEnded) return;
      // What was typed since the user agreed to leave goes with the session.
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
