import { type FormEvent, useState } from 'react';
import { fetchAuthSession } from '../../core/api/fetchAuthSession.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { networkStatus } from '../../core/platform/networkStatus.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useOfflineLayer } from '../hooks/useOfflineLayer.ts';

interface Props {
  readonly userId: string;
  readonly onDone?: () => void;
}

/** Asks for the pass phrase with which older builds protected the device's data, and migrates the data. */
export function VaultMigrationForm({ userId, onDone }: Props) {
  const { t, tFirst } = useTexts();
  const layer = useOfflineLayer();
  const [passPhrase, setPassPhrase] = useState('');
  const [isWorking, setIsWorking] = useState(false);
  const [errorCode, setErrorCode] = useState('');

  async function migrate(event: FormEvent) {
    event.preventDefault();
    setIsWorking(true);
    setErrorCode('');
    try {
      await layer.migrateLegacyVault(userId, passPhrase, await readServerUser(userId));
      setPassPhrase('');
      layer.deviceBootstrap.retry();
      onDone?.();
    } catch (error) {
      setErrorCode((error instanceof Error && error.message) || 'OFFLINE_UNLOCK_FAILED');
    } finally {
      setIsWorking(false);
    }
  }

  return (
    <form className="panel" onSubmit={migrate}>
      <h2>{t('deviceOffline.migrationTitle')}</h2>
      <p>{t('deviceOffline.migrationHint')}</p>
      <label>
        {t('deviceOffline.oldPhrase')}
        <input
          type="password"
          autoComplete="off"
          minLength={8}
          maxLength={200}
          required
          disabled={isWorking}
          value={passPhrase}
          onChange={({ target }) => setPassPhrase(target.value)}
        />
      </label>
      {errorCode && (
        <p role="alert">{tFirst([`errors.${errorCode}`]) ?? t('deviceOffline.migrationFailed')}</p>
      )}
      <div className="actions">
        <button type="submit" className="primary" disabled={isWorking}>
          {t(isWorking ? 'saving' : 'deviceOffline.migrate')}
        </button>
      </div>
      <small>{t('deviceOffline.noPhrase')}</small>
    </form>
  );
}

/** Undefined while the server can't say who is signed in: the migration also works offline. */
async function readServerUser(userId: string): Promise<User | undefined> {
  if (!networkStatus.isOnline()) return undefined;
  try {
    const { user } = await fetchAuthSession();
    if (user.id !== userId) throw new Error('OFFLINE_ACCOUNT_MISMATCH');
    return user;
  } catch (error) {
    if (isTransientError(error)) return undefined;
    throw error;
  }
}
