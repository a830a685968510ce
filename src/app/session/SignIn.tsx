import { StorageLossNotice } from '../StorageLossNotice.tsx';
import { LoginScreen } from './LoginScreen.tsx';
import type { Session } from './useSession.ts';
import { useSessionSteps } from './useSessionSteps.ts';

export function SignIn({ session }: { readonly session: Session }) {
  const { signIn } = useSessionSteps(session);
  return (
    <>
      <StorageLossNotice />
      <LoginScreen onAuth={signIn} />
    </>
  );
}
