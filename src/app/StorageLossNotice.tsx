import { RotateCw } from 'lucide-react';
import { useEffect, useState } from 'react';
import { listenTo } from '../core/platform/listenTo.ts';
import { useTexts } from '../translations/useTexts.ts';

const reloadPage = () => window.location.reload();

/**
 * Tells the user that nothing can be stored until the page is reloaded. Only the user knows what that would lose, so
 * the page is never reloaded automatically.
 */
export function StorageLossNotice() {
  const { t } = useTexts();
  const [isLost, setIsLost] = useState(false);
  useEffect(() => listenTo(window, ['nrv:storage-lost'], () => setIsLost(true)), []);

  if (!isLost) return null;
  return (
    <div role="alert" className="work-warning sticky-warning">
      <p>{t('errors.OFFLINE_STORAGE_LOST')}</p>
      <div className="actions">
        {/* An application on the home screen has no other reload button. */}
        <button type="button" onClick={reloadPage}>
          <RotateCw size={20} aria-hidden />
          {t('deviceOffline.reload')}
        </button>
      </div>
    </div>
  );
}
