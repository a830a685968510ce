import { RotateCw } from 'lucide-react';
import { useContext, useEffect, useState } from 'react';
import { listenTo } from '../core/platform/listenTo.ts';
import { DraftStoreContext } from '../editing/forms/DraftStoreContext.ts';
import { LeaveGuardContext } from '../editing/forms/LeaveGuardContext.ts';
import { useHasOpenWrites } from '../editing/writing/openWrites.ts';
import { useTexts } from '../translations/useTexts.ts';
import { canReload } from './startup/installModuleLoadGuard.ts';

const reloadPage = () => window.location.reload();
const CHECK_MS = 1000;

/**
 * Reloads the page if it can't use the browser's database until then. As long as that would lose input, tells the
 * user what to do instead.
 */
export function StorageLossNotice({ reload = reloadPage }: { readonly reload?: () => void }) {
  const { t } = useTexts();
  const { unsavedChanges } = useContext(LeaveGuardContext);
  const drafts = useContext(DraftStoreContext);
  const hasOpenWrites = useHasOpenWrites();
  const [isLost, setIsLost] = useState(false);
  const [isHeld, setIsHeld] = useState(false);
  useEffect(() => listenTo(window, ['nrv:storage-lost'], () => setIsLost(true)), []);

  useEffect(() => {
    if (!isLost) return;
    const reloadIfSafe = () => {
      // Forms that were closed with unsaved input only have their drafts.
      const hasDrafts = [...(drafts?.dirty.values() ?? [])].includes(true);
      const losesInput = hasOpenWrites || hasDrafts || unsavedChanges.areThere();
      if (losesInput || !canReload()) setIsHeld(true);
      else reload();
    };
    reloadIfSafe();
    const timer = setInterval(reloadIfSafe, CHECK_MS);
    return () => clearInterval(timer);
  }, [isLost, hasOpenWrites, drafts, unsavedChanges, reload]);

  if (!isHeld) return null;
  return (
    <div role="alert" className="work-warning sticky-warning">
      <p>{t('errors.OFFLINE_STORAGE_LOST')}</p>
      <div className="actions">
        <button type="button" onClick={reload}>
          <RotateCw size={20} aria-hidden />
          {t('deviceOffline.reload')}
        </button>
      </div>
    </div>
  );
}
