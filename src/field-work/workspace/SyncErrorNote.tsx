import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useTexts } from '../../translations/useTexts.ts';

const PASSING = ['NETWORK_ERROR', 'OFFLINE_NO_NETWORK', 'RATE_LIMITED', 'SERVER_ERROR'];

/** Whether a failed delivery is tried again without anybody's help. */
export function isPassing(syncError: string): boolean {
  return PASSING.includes(syncError);
}

/** Why nothing is on its way. */
export function SyncErrorNote() {
  const { t, tFirst } = useTexts();
  const syncError = useLayerState((layer) => layer.getSyncState().error);
  return (
    syncError && (
      <p role="status" className="work-warning">
        {tFirst([`errors.${syncError}`]) ?? t('syncControl.error')}
      </p>
    )
  );
}
