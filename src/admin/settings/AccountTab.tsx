/*
 * Lays out the user's own settings in two columns: account facts, language and appearance in one,
 * password and offline storage in the other. Only the password form depends on the connection and
 * gives way to a notice while the app works from local data. The language panel reports a changed
 * user through `onUser`, whereas the appearance is handled here without the server.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { type Appearance, chooseAppearance, currentAppearance } from '../../core/platform/appearance.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { KeepMounted } from '../../core/ui/KeepMounted.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { isArchivedCancelled } from '../../offline/queue/classifyOperation.ts';
import { dueOperationPath } from '../../offline/queue/queuedOperationPath.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PasswordChangeForm } from '../PasswordChangeForm.tsx';
import { LanguageSettings } from './LanguageSettings.tsx';

interface Props {
  readonly user: User;
  readonly onUser: (user: User) => void;
}

export function AccountTab({ user, onUser }: Props) {
  const { localOnly } = useOfflineData();
  return (
    <div className="settings-columns">
      <div>
        <AccountOverview user={user} />
        <LanguageSettings user={user} onUser={onUser} />
        <AppearanceSettings />
      </div>
      <div>
        <KeepMounted isAway={localOnly} notice={<ConnectionRequiredNotice />}>
          <PasswordChangeForm />
        </KeepMounted>
        <OfflineStorageSummary />
      </div>
    </div>
  );
}

function AccountOverview({ user }: { readonly user: User }) {
  const { t } = useTexts();
  // An empty email is passed on unchanged, so `breakAtHost` only ever receives a real text.
  const facts = [
    [t('name'), user.name],
    [t('companyAccounts.loginLabel'), user.login],
    [t('companyAccounts.tabCompany'), user.organizationName],
    [t('role'), t(user.role === 'ADMIN' ? 'admin' : 'employee')],
    [t('email'), user.email && breakAtHost(user.email)],
  ] as const;
  return (
    <section className="panel">
      <h2>{t('companyAccounts.tabAccount')}</h2>
      <FactList facts={facts} />
    </section>
  );
}

/** Lets a long address wrap before its host. */
function breakAtHost(email: string) {
  // The @ stays with the part before the break: at index 3, the host starts at 4. Without an @,
  // the result is -1 + 1 = 0, so the whole text follows the break and nothing is lost.
  const host = email.lastIndexOf('@') + 1;
  return (
    <>
      {email.slice(0, host)}
      <wbr />
      {email.slice(host)}
    </>
  );
}

const appearances: readonly Appearance[] = ['light', 'dark'];

function AppearanceSettings() {
  const { t } = useTexts();
  // The function itself is passed, so React calls it only for the first render.
  const [chosen, setChosen] = useState(currentAppearance);

  // Both calls are needed: the first applies the choice, the second rerenders the buttons so that
  // the right one is marked as pressed.
  function choose(appearance: Appearance) {
    chooseAppearance(appearance);
    setChosen(appearance);
  }

  return (
    <section className="panel">
      <h2>{t('appearance')}</h2>
      <div className="tabs">
        {appearances.map((appearance) => (
          <button
            key={appearance}
            type="button"
            aria-pressed={appearance === chosen}
            onClick={() => choose(appearance)}
          >
            {t(appearance)}
          </button>
        ))}
      </div>
    </section>
  );
}

function OfflineStorageSummary() {
  const { t } = useTexts();
  const { ready, packages, operations } = useOfflineData();
  // Adds up the objects of all stored packages, starting at 0 so that an empty list is valid.
  const objectCount = packages.reduce((sum, stored) => sum + stored.objectCount, 0);
  // Whatever isn't synced counts as pending, whichever other status it has, except cancelled
  // operations that are archived.
  const unconfirmed = operations.filter(
    (operation) => operation.syncStatus !== 'SYNCED' && !isArchivedCancelled(operation),
  );
  // The counts wait for `ready`, since they could be wrong before the local data is loaded. The
  // link to the queue doesn't wait.
  return (
    <section className="panel">
      <h2>{t('offlineNav.storage')}</h2>
      {ready && (
        <>
          <p>{t('offlineNav.localData', { count: objectCount })}</p>
          <p>{t('offlineField.pending', { count: unconfirmed.length })}</p>
        </>
      )}
      <div className="actions">
        <Link className="button" to={dueOperationPath('queue', operations)}>
          {t('offlineField.tabs.queue')}
        </Link>
      </div>
    </section>
  );
}
