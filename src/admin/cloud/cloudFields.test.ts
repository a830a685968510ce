import { expect, it } from 'vitest';
import { buildSaveBody, type CloudFields, CloudSave, clampRetention, fillFields } from './cloudFields.ts';

const settings = {
  provider: 'NONE',
  enabled: false,
  companyFolderName: null,
  configJson: {},
  autoUploadPhotos: true,
  backupScheduleEnabled: true,
  backupWeekday: 0,
  backupHour: 3,
  backupMinute: 5,
  backupTimezone: '',
  backupRetentionCount: 4,
} as const;
const untouched = fillFields(settings);

/** The fields after the user has typed something for every provider. */
const typed = {
  ...untouched,
  enabled: true,
  googleClientId: 'google',
  googleClientSecret: ' google secret ',
  googleRootFolderId: 'root',
  serviceAccountJson: '{}',
  tenantId: ' ',
  onedriveClientId: 'one',
  onedriveRefreshToken: 'one token',
  webdavUrl: ' https://cloud.example ',
  webdavPassword: 'dav',
  localSubdir: 'site',
} satisfies CloudFields;

it.each<[string, Partial<CloudFields>, object]>([
  ['no provider', { provider: 'NONE' }, { enabled: false, configJson: {} }],
  [
    'Google Drive with OAuth',
    { provider: 'GOOGLE_DRIVE' },
    {
      enabled: true,
      configJson: { authMode: 'OAUTH2', rootFolderId: 'root', clientId: 'google' },
      credentials: { clientSecret: 'google secret' },
    },
  ],
  [
    'Google Drive with a service account',
    { provider: 'GOOGLE_DRIVE', googleAuthMode: 'SERVICE_ACCOUNT' },
    {
      configJson: { authMode: 'SERVICE_ACCOUNT', rootFolderId: 'root' },
      credentials: { serviceAccountJson: '{}' },
    },
  ],
  [
    'OneDrive',
    { provider: 'ONEDRIVE' },
    { configJson: { tenantId: 'common', clientId: 'one' }, credentials: { refreshToken: 'one token' } },
  ],
  [
    'WebDAV',
    { provider: 'WEBDAV' },
    { configJson: { webdavUrl: 'https://cloud.example' }, credentials: { webdavPassword: 'dav' } },
  ],
  ['a folder on the server', { provider: 'LOCAL_VPS' }, { configJson: { localSubdir: 'site' } }],
])('saves only the values of the selected provider: %s', (_, chosen, expected) => {
  const { configJson, credentials, enabled } = buildSaveBody({ ...typed, ...chosen });
  expect({ configJson, credentials, enabled }).toEqual({ enabled: true, ...expected });
});

it('sends no credentials if all secrets are empty, and replaces empty fields by their defaults', () => {
  const fields = { ...untouched, webdavPassword: '  ', backupTimezone: ' ', companyFolderName: ' ' };
  const body = CloudSave.parse({ ...fields, provider: 'WEBDAV', version: 7 });
  expect(body).toEqual({
    ...settings,
    version: 7,
    provider: 'WEBDAV',
    backupTimezone: 'Europe/Berlin',
  });
});

it('shows only the values that are stored for the current provider', () => {
  const stored = { clientId: 'one', tenantId: 'works' };
  const fields = fillFields({ ...settings, provider: 'ONEDRIVE', configJson: stored });
  expect(fields).toMatchObject({ onedriveClientId: 'one', tenantId: 'works', googleClientId: '' });
  expect(fields.backupTime).toBe('03:05');
});

it.each([
  ['60', '52'],
  ['-3', '0'],
  ['', '0'],
  ['some', '0'],
  ['4,5', '4'],
  ['12', '12'],
])('turns the typed number of backups %j into %s', (text, kept) => expect(clampRetention(text)).toBe(kept));
