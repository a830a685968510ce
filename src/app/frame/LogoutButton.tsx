import { LoaderCircle, LogOut } from 'lucide-react';
import { useContext, useState } from 'react';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { summarizeQueue } from '../../offline/queue/summarizeQueue.ts';
import { useTexts } from '../../translations/useTexts.ts';

/**
 * Signs out. Asks first if input is unsaved, if entries wait for delivery (which needs the user to be signed in),
 * or if the server is unreachable, so that the user couldn't sign in again.
 */
export function LogoutButton({ onLogout }: { readonly onLogout: () => Promise<void> }) {
  const { t } = useTexts();
  const { askBefore, unsavedChanges } = useContext(LeaveGuardContext);
  const drafts = useContext(DraftStoreContext);
  const { localOnly, operations } = useOfflineData();
  const { pending } = summarizeQueue(operations);
  const [isBusy, setIsBusy] = useState(false);
  const [isAsking, setIsAsking] = useState(false);

  function askAndSignOut() {
    const holdsDraft = [...(drafts?.dirty.values() ?? [])].includes(true);
    askBefore(signOut, holdsDraft || unsavedChanges.areThere());
  }

  async function signOut() {
    setIsBusy(true);
    unsavedChanges.forget();
    await onLogout();
    setIsBusy(false);
  }

  return (
    <>
      <IconButton
        icon={isBusy ? undefined : LogOut}
        label={t('logout')}
        isRunning={isBusy}
        onPress={() => (localOnly || pending > 0 ? setIsAsking(true) : askAndSignOut())}
      >
        {isBusy && <LoaderCircle size={22} className="spinning" aria-hidden />}
      </IconButton>
      {isAsking && (
        <ConfirmDialog
          title={t('logout')}
          onCancel={() => setIsAsking(false)}
          onConfirm={() => {
            setIsAsking(false);
            askAndSignOut();
          }}
        >
          {localOnly && <p>{t('frame.signInLater')}</p>}
          {pending > 0 && <p>{t('frame.entriesStay', { count: pending })}</p>}
        </ConfirmDialog>
      )}
    </>
  );
}
