import { FolderOpen, Lock } from 'lucide-react';
import { Link } from 'react-router';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** A link to the projects, and a button that locks a vault in the legacy format. */
export function DeviceLinks({ identity }: { readonly identity?: OfflineIdentity }) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const isUnderDeviceKey = useLayerState((current) => current.isVaultOpen());
  return (
    <>
      <Link className="button" to="/projects">
        <FolderOpen size={20} aria-hidden />
        {t('projects')}
      </Link>
      {identity && !isUnderDeviceKey && (
        <button type="button" onClick={() => layer.lockVault()}>
          <Lock size={20} aria-hidden />
          {t('offlineField.lock')}
        </button>
      )}
    </>
  );
}
