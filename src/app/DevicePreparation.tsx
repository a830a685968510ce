import type { User } from '../core/contracts/accounts.ts';
import { PreparationStatus } from '../offline/ui/PreparationStatus.tsx';
import { hasDeviceFailed } from './DeviceNotices.tsx';
import type { DeviceState } from './DeviceState.ts';
import type { Session } from './session/useSession.ts';

interface Props {
  readonly user: User;
  readonly session: Session;
  readonly device: DeviceState;
}

/** Shows at the end of a screen how much of the offline data is on the device. */
export function DevicePreparation({ user, session, device }: Props) {
  // Opening the vault only takes a moment. Until then, the status is hidden, since it would change right away.
  const isOpening =
    !device.identity &&
    !hasDeviceFailed(device) &&
    session.lastCheck === 'confirmed' &&
    !user.mustChangePassword;
  return (
    <div className={`page-end ${isOpening ? 'device-opening' : ''}`}>
      <PreparationStatus viewerId={user.id} />
    </div>
  );
}
