import { VaultMigrationForm } from '../offline/ui/VaultMigrationForm.tsx';
import { useTexts } from '../translations/useTexts.ts';
import type { DeviceState } from './DeviceState.ts';
import type { Session } from './session/useSession.ts';

interface Props {
  readonly session: Session;
  readonly device: DeviceState;
}

/** Shows above a screen what is wrong with the device or the session, such as a wrong clock or a rate limit. */
export function DeviceNotices({ session, device }: Props) {
  const { t } = useTexts();
  return (
    <>
      {device.legacy && <VaultMigrationForm userId={device.legacy} />}
      {(session.lastCheck === 'rate limited' || device.error === 'RATE_LIMITED') && (
        <p role="status" className="work-warning">
          {t('errors.RATE_LIMITED')}
        </p>
      )}
      {session.isClockWrong && (
        <p role="status" className="work-warning">
          {t('deviceOffline.clockWrong')}
        </p>
      )}
      {hasDeviceFailed(device) && (
        <div role="alert" className="error-state">
          <p>{t('deviceOffline.unavailable')}</p>
          <button type="button" onClick={device.retry}>
            {t('retry')}
          </button>
        </div>
      )}
    </>
  );
}

export function hasDeviceFailed({ error, legacy }: DeviceState): boolean {
  return error !== '' && error !== 'RATE_LIMITED' && !legacy;
}
