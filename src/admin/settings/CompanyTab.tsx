/*
 * Shows the company's profile, photo storage and photo captions. All three panels share one
 * `KeepMounted`, so a notice takes the place of the whole tab while only local data is available.
 * `SettingsScreen` renders this tab for admins only; there is no role check here.
 */
import type { User } from '../../core/contracts/accounts.ts';
import { KeepMounted } from '../../core/ui/KeepMounted.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import { CompanyProfile } from '../accounts/CompanyProfile.tsx';
import { PhotoCaptionPanel } from '../photos/PhotoCaptionPanel.tsx';
import { PhotoStorageSettings } from '../photos/PhotoStorageSettings.tsx';

export function CompanyTab({ user }: { readonly user: User }) {
  const { localOnly } = useOfflineData();
  return (
    <KeepMounted isAway={localOnly} notice={<ConnectionRequiredNotice />}>
      <div className="settings-columns">
        <div>
          <CompanyProfile user={user} />
          <PhotoStorageSettings />
        </div>
        <PhotoCaptionPanel userId={user.id} />
      </div>
    </KeepMounted>
  );
}
