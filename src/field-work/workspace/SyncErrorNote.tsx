import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useTexts } from '../../translations/useTexts.ts';

const PASSING = ['NETWORK_ERROR', 'OFFLINE_NO_NETWORK', 'RATE_LIMITED', 'SERVER_ERROR'];

/** Whether a failed delivery is retried until it succeeds, without any action by the user. */
export function isPassing(syncError: string): boolean {
  return PASSING.includes(syncError);
}

/** Says why nothing is being delivered. */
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
