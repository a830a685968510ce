import { LoaderCircle, LogOut } from 'lucide-react';
import { useContext, useState } from 'react';
import { LeaveGuardContext } from '../../editing/LeaveGuardContext.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** Signs out, but never over the head of somebody with unsaved input. */
export function LogoutButton({ onLogout }: { readonly onLogout: () => Promise<void> }) {
  const { t } = useTexts();
  const { askBefore, unsavedChanges } = useContext(LeaveGuardContext);
  const [isBusy, setIsBusy] = useState(false);

  async function signOut() {
    setIsBusy(true);
    unsavedChanges.forget();
    await onLogout();
    setIsBusy(false);
  }

  return (
    <button
      type="button"
      className="icon"
      aria-label={t('logout')}
      title={t('logout')}
      disabled={isBusy}
      onClick={() => askBefore(signOut)}
    >
      {isBusy ? (
        <LoaderCircle size={22} className="spinning" aria-hidden />
      ) : (
        <LogOut size={22} aria-hidden />
      )}
    </button>
  );
}
