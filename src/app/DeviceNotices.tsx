import type { User } from '../core/contracts/accounts.ts';
import { PreparationStatus } from '../offline/ui/PreparationStatus.tsx';
import { VaultMigrationForm } from '../offline/ui/VaultMigrationForm.tsx';
import { useTexts } from '../translations/useTexts.ts';
import type { DeviceState } from './DeviceState.ts';
import type { Session } from './session/useSession.ts';

interface Props {
  readonly user: User;
  readonly session: Session;
  readonly device: DeviceState;
}

/** What stands above every screen while the device needs attention, and how far its offline data is. */
export function DeviceNotices({ user, session, device }: Props) {
  const { t } = useTexts();
  const hasFailed = device.error !== '' && device.error !== 'RATE_LIMITED' && !device.legacy;
  // What is on the device shows in a moment; until then the line says nothing that would have to be taken back.
  const isOpening =
    !device.identity && !hasFailed && session.lastCheck === 'confirmed' && !user.mustChangePassword;
  return (
    <>
      {device.legacy && <VaultMigrationForm userId={device.legacy} onDone={device.retry} />}
      {session.lastCheck === 'rate limited' && (
        <p role="status" className="work-warning">
          {t('errors.RATE_LIMITED')}
        </p>
      )}
      {hasFailed && (
        <div role="alert" className="error-state">
          <p>{t('deviceOffline.unavailable')}</p>
          <button type="button" onClick={device.retry}>
            {t('retry')}
          </button>
        </div>
      )}
      <div className={isOpening ? 'device-opening' : undefined}>
        <PreparationStatus viewerId={user.id} />
      </div>
    </>
  );
}
