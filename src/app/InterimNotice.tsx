import { RotateCw } from 'lucide-react';
import { LoadingIndicator } from '../core/ui/LoadingIndicator.tsx';
import { ConnectionRequiredNotice } from '../offline/ui/ConnectionRequiredNotice.tsx';
import { useTexts } from '../translations/useTexts.ts';
import type { InterimScreen } from './chooseScreen.ts';
import type { DeviceState } from './DeviceState.ts';
import type { Session } from './session/useSession.ts';

interface Props {
  readonly screen: InterimScreen;
  readonly device: DeviceState;
  readonly session: Session;
}

/** Explains why no screen can be shown yet. */
export function InterimNotice({ screen, device, session }: Props) {
  if (screen === 'loading') return <LoadingIndicator />;
  if (screen === 'connection required') return <ConnectionRequiredNotice />;
  return <NoAccessNotice device={device} session={session} />;
}

function NoAccessNotice({ device, session }: Omit<Props, 'screen'>) {
  const { t } = useTexts();
  const isExpired = device.error === 'OFFLINE_LEASE_EXPIRED';
  return (
    <div className="panel">
      <p role="status">{t(isExpired ? 'errors.OFFLINE_LEASE_EXPIRED' : 'offlineNav.noIdentity')}</p>
      {session.lastCheck === 'rate limited' && (
        <p role="status" className="work-warning">
          {t('errors.RATE_LIMITED')}
        </p>
      )}
      {device.isClockBehind && <p>{t('deviceOffline.clockBehind')}</p>}
      <div className="actions">
        <button
          type="button"
          className="primary"
          onClick={() => {
            device.retry();
            session.checkAgain();
          }}
        >
          <RotateCw size={20} aria-hidden />
          {t('retry')}
        </button>
      </div>
    </div>
  );
}
