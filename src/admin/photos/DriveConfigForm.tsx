import { useId } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  type CloudDrive,
  DRIVE_PATHS,
  type DriveConfig,
  DriveConfigInput,
} from '../../core/contracts/photoStorage.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useUnversionedWrite } from '../../editing/writing/useUnversionedWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CopyButton } from './CopyButton.tsx';
import { driveTexts } from './driveTexts.ts';
import { configOf, photoStorageQuery } from './photoStorageQuery.ts';

const usualFolder = 'Duderedi_Reziz';
const usualTenant = 'common';

interface Props {
  readonly drive: CloudDrive;
  readonly config: DriveConfig;
  /** Whether to show that the settings were saved. False once another drive has been selected. */
  readonly showsSaved: boolean;
  readonly onSaved: () => void;
}

/**
 * The company's credentials for one cloud drive. If the field of the secret is left empty, the stored secret is
 * kept.
 */
export function DriveConfigForm({ drive, config, showsSaved, onSaved }: Props) {
  const { t } = useTexts();
  const redirectHintId = useId();
  const { clientId, tenantId, rootFolderName } = config;
  const seen = { clientId, tenantId, rootFolderName };
  const write = useUnversionedWrite('photoStorage', seen, photoStorageQuery(), (state) =>
    configOf(state, drive),
  );
  const form = useVersionedForm({
    values: {
      clientId: config.clientId,
      clientSecret: '',
      tenantId: config.tenantId || usualTenant,
      rootFolderName: config.rootFolderName || usualFolder,
    },
    version: 'none',
    contract: DriveConfigInput,
    keptAs: `drive-config:${drive}`,
    secrets: ['clientSecret'],
    write,
    send: (input, then) =>
      write.mutate(
        serverWrite<DriveConfigInput>(
          'PUT',
          apiPath`/storage/photo/${DRIVE_PATHS[drive]}/config`,
          cleanInput(drive, input),
          // The server never returns the secret, so no search can tell whether it was stored.
          'repeatable',
        ),
        then,
      ),
    onSaved,
  });

  return (
    <VersionedForm
      form={{ ...form, isSaved: form.isSaved && showsSaved }}
      canSave={form.values.clientId.trim() !== ''}
      saveLabel={t('photos.storage.saveConfig')}
      savedText={t('photos.storage.configSaved')}
      showError={(error) => <ErrorAlert error={error} ownTexts="photos.errors" />}
    >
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
        {...form.text('clientId')}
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
        {...form.text('clientSecret')}
      />
      {drive === 'ONEDRIVE' && (
        <TextField
          label={t('photos.storage.tenantIdLabel')}
          hint={t('photos.storage.tenantIdHint')}
          placeholder={usualTenant}
          autoComplete="off"
          spellCheck={false}
          {...form.text('tenantId')}
        />
      )}
      <TextField
        label={t('photos.storage.rootFolderLabel')}
        placeholder={usualFolder}
        autoComplete="off"
        {...form.text('rootFolderName')}
      />
    </VersionedForm>
  );
}

function cleanInput(drive: CloudDrive, input: DriveConfigInput): DriveConfigInput {
  const clientSecret = input.clientSecret?.trim();
  return {
    clientId: input.clientId.trim(),
    ...(clientSecret && { clientSecret }),
    ...(drive === 'ONEDRIVE' && { tenantId: input.tenantId?.trim() || usualTenant }),
    rootFolderName: input.rootFolderName.trim() || usualFolder,
  };
}
