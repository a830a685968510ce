import { type FormEvent, useId, useState } from 'react';
import type { CloudDrive, DriveConfig, PhotoStorageState } from '../../core/contracts/photoStorage.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CopyButton } from './CopyButton.tsx';
import { driveTexts } from './driveTexts.ts';
import type { Failures } from './useFailures.ts';
import { useDriveConfig } from './usePhotoStorage.ts';

const usualFolder = 'Duderedi_Reziz';
const usualTenant = 'common';

interface Props {
  readonly drive: CloudDrive;
  readonly config: DriveConfig;
  /** Whenever it changes, the fields show the server's values again. */
  readonly loadedState: PhotoStorageState;
  readonly failures: Failures;
  readonly isSaved: boolean;
  readonly onSaved: () => void;
}

/** The company's access data for one drive. A secret only ever goes in: an empty field leaves the stored one alone. */
export function DriveConfigForm({ drive, config, loadedState, failures, isSaved, onSaved }: Props) {
  const { t } = useTexts();
  const redirectHintId = useId();
  const [shownState, setShownState] = useState(loadedState);
  const [input, setInput] = useState(() => readInput(config));
  const [secret, setSecret] = useState('');
  if (shownState !== loadedState) {
    setShownState(loadedState);
    setInput(readInput(config));
  }
  const saving = useDriveConfig(failures, drive, () => {
    setSecret('');
    onSaved();
  });

  function save(event: FormEvent) {
    event.preventDefault();
    saving.mutate({
      clientId: input.clientId.trim(),
      ...(secret.trim() !== '' && { clientSecret: secret.trim() }),
      ...(drive === 'ONEDRIVE' && { tenantId: input.tenantId.trim() || usualTenant }),
      rootFolderName: input.rootFolderName.trim() || usualFolder,
    });
  }

  return (
    <form className="fields" onSubmit={save}>
      <h3>{t(driveTexts[drive].name)}</h3>
      <div className="with-button">
        <TextField
          label={t('photos.storage.redirectUriLabel')}
          readOnly
          value={config.redirectUri}
          aria-describedby={redirectHintId}
          onFocus={({ target }) => target.select()}
        />
        <CopyButton text={config.redirectUri} />
      </div>
      <p id={redirectHintId} className="soft">
        {t(driveTexts[drive].redirectHint)}
      </p>
      <TextField
        label={t('photos.storage.clientIdLabel')}
        required
        autoComplete="off"
        spellCheck={false}
        value={input.clientId}
        onChange={({ target }) => setInput({ ...input, clientId: target.value })}
      />
      <TextField
        label={t('photos.storage.clientSecretLabel')}
        hint={config.secretSource === 'env' ? t('photos.storage.secretFromEnvHint') : undefined}
        type="password"
        autoComplete="new-password"
        placeholder={t(
          config.hasClientSecret
            ? 'photos.storage.clientSecretSavedPlaceholder'
            : 'photos.storage.clientSecretEmptyPlaceholder',
        )}
        value={secret}
        onChange={({ target }) => setSecret(target.value)}
      />
      {drive === 'ONEDRIVE' && (
        <TextField
          label={t('photos.storage.tenantIdLabel')}
          hint={t('photos.storage.tenantIdHint')}
          placeholder={usualTenant}
          autoComplete="off"
          spellCheck={false}
          value={input.tenantId}
          onChange={({ target }) => setInput({ ...input, tenantId: target.value })}
        />
      )}
      <TextField
        label={t('photos.storage.rootFolderLabel')}
        placeholder={usualFolder}
        autoComplete="off"
        value={input.rootFolderName}
        onChange={({ target }) => setInput({ ...input, rootFolderName: target.value })}
      />
      {isSaved && saving.isSuccess && (
        <p role="status" className="done-note">
          {t('photos.storage.configSaved')}
        </p>
      )}
      <div className="actions">
        <button type="submit" className="primary" disabled={input.clientId.trim() === '' || saving.isPending}>
          {t('photos.storage.saveConfig')}
        </button>
      </div>
    </form>
  );
}

function readInput({ clientId, tenantId, rootFolderName }: DriveConfig) {
  return { clientId, tenantId: tenantId || usualTenant, rootFolderName: rootFolderName || usualFolder };
}
