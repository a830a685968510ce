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

/** Ends every screen: how far the device's offline data is. */
export function DevicePreparation({ user, session, device }: Props) {
  // What is on the device shows in a moment; until then the line says nothing that would have to be taken back.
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
