import { useTexts } from '../../translations/useTexts.ts';
import { useLayerState } from '../hooks/useLayerState.ts';
import { useOfflineLayer } from '../hooks/useOfflineLayer.ts';
import { useVaultReading } from '../hooks/useVaultReading.ts';
import type { OfflineLayer } from '../offlineTypes.ts';
import { isUsablePackage } from '../packages/isUsablePackage.ts';
import './PreparationStatus.css';

/** Shows how many projects are available offline. */
export function PreparationStatus({ viewerId }: { readonly viewerId?: string }) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const download = useLayerState(({ getPreparationState }) => getPreparationState());
  const vaultUserId = useLayerState(({ getVaultUserId }) => getVaultUserId());
  const { value, hasFailed } = useVaultReading(readStoredProjects, viewerId);
  const isOpen = vaultUserId !== '' && vaultUserId === (viewerId ?? vaultUserId);
  // Reading the vault only takes a moment. Until then, render no text that might change right away.
  if (isOpen && !value && !hasFailed) return <div role="status" className="device-preparation" />;

  const stored = value ?? NOTHING_STORED;
  const status = download.running ? { ...download, total: download.projects } : stored;
  const { ready, total } = status;
  return (
    <div role="status" className="device-preparation">
      <span>{t(`deviceOffline.${chooseText(download.running, status)}`, { ready, total })}</span>
      {status.error && (
        <button type="button" onClick={() => void layer.prepareOfflinePackages(true)}>
          {t('retry')}
        </button>
      )}
    </div>
  );
}

interface PreparedProjects {
  readonly ready: number;
  readonly total: number;
  readonly partial: number;
  readonly error: string;
}
const NOTHING_STORED: PreparedProjects = { ready: 0, total: 0, partial: 0, error: '' };

async function readStoredProjects(layer: OfflineLayer): Promise<PreparedProjects> {
  const [packages, record] = await Promise.all([
    layer.readVaultRecords('package'),
    layer.readVaultRecord('preparation', 'status'),
  ]);
  const usable = packages.filter((stored) => isUsablePackage(stored));
  const ready = usable.filter(({ preparation }) => preparation?.complete).length;
  return {
    ready,
    total: Math.max(usable.length, record?.projects ?? 0),
    partial: usable.length - ready,
    error: record?.error ?? '',
  };
}

function chooseText(isRunning: boolean, { ready, total, partial, error }: PreparedProjects) {
  if (isRunning) return 'preparing';
  if (error || partial > 0 || ready < total) return 'partial';
  return ready > 0 ? 'prepared' : 'notReady';
}
