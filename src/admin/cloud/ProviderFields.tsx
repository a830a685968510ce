import { GoogleAuthMode } from '../../core/contracts/cloudStorage.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { CloudForm } from './useCloudForm.ts';

interface Props {
  readonly form: CloudForm;
}

const authModeNames = {
  OAUTH2: 'OAuth2 (Client ID / Refresh Token)',
  SERVICE_ACCOUNT: 'Service Account JSON',
} as const satisfies Record<GoogleAuthMode, string>;

const keyExample = '{ "client_email": "…", "private_key": "…" }';

// For names and keys of other systems, which browsers must not correct or fill in.
const exact = { autoComplete: 'off', autoCapitalize: 'none', spellCheck: false } as const;
const secret = { type: 'password', autoComplete: 'new-password' } as const;

/** The credentials and folders of the selected provider. */
export function ProviderFields({ form }: Props) {
  const { t } = useTexts();
  switch (form.values.provider) {
    case 'GOOGLE_DRIVE':
      return <GoogleFields form={form} />;
    case 'ONEDRIVE':
      return (
        <>
          <TextField label="Tenant ID" placeholder="common" {...exact} {...form.text('tenantId')} />
          <TextField
            label={t('cloudStorage.onedriveRootPath')}
            placeholder="Duderedi"
            {...exact}
            {...form.text('onedriveRootPath')}
          />
          <TextField label="Client ID" {...exact} {...form.text('onedriveClientId')} />
          <TextField label="Client Secret" {...secret} {...form.text('onedriveClientSecret')} />
          <TextField label="Refresh Token" {...secret} {...form.text('onedriveRefreshToken')} />
        </>
      );
    case 'WEBDAV':
      return (
        <>
          <div className="cloud-wide">
            <TextField
              label="WebDAV URL"
              type="url"
              placeholder="https://cloud.example.com/remote.php/dav/files/user"
              {...exact}
              {...form.text('webdavUrl')}
            />
          </div>
          <TextField label={t('cloudStorage.webdavUsername')} {...exact} {...form.text('webdavUsername')} />
          <TextField label={t('cloudStorage.webdavPassword')} {...secret} {...form.text('webdavPassword')} />
        </>
      );
    case 'LOCAL_VPS':
      return (
        <TextField
          label={t('cloudStorage.localSubdirLabel')}
          placeholder={t('cloudStorage.localSubdirPlaceholder')}
          {...exact}
          {...form.text('localSubdir')}
        />
      );
    default:
      return null;
  }
}

function GoogleFields({ form }: Props) {
  const { t } = useTexts();
  return (
    <>
      <label className="cloud-wide">
        {t('cloudStorage.googleAuthMode')}
        <select {...form.text('googleAuthMode')}>
          {GoogleAuthMode.options.map((mode) => (
            <option key={mode} value={mode}>
              {authModeNames[mode]}
            </option>
          ))}
        </select>
      </label>
      <TextField
        label={t('cloudStorage.googleRootFolderId')}
        {...exact}
        {...form.text('googleRootFolderId')}
      />
      {form.values.googleAuthMode === 'SERVICE_ACCOUNT' ? (
        <label>
          Service Account JSON
          <TextArea rows={4} placeholder={keyExample} {...exact} {...form.text('serviceAccountJson')} />
        </label>
      ) : (
        <>
          <TextField label="Client ID" {...exact} {...form.text('googleClientId')} />
          <TextField label="Client Secret" {...secret} {...form.text('googleClientSecret')} />
          <TextField label="Refresh Token" {...secret} {...form.text('googleRefreshToken')} />
        </>
      )}
    </>
  );
}
