import { z } from 'zod';
import { CloudConfigInput, CloudProvider, GoogleAuthMode } from '../../core/contracts/cloudStorage.ts';
import { Version } from '../../core/contracts/fields.ts';

const usualTenant = 'common';
const usualZone = 'Europe/Berlin';
const mostBackups = 52;

/** The fields of the page. Each provider has separate fields, so that no input for one is saved for another. */
const CloudFields = z.object({
  provider: CloudProvider,
  enabled: z.boolean(),
  companyFolderName: z.string(),
  googleAuthMode: GoogleAuthMode,
  googleRootFolderId: z.string(),
  googleClientId: z.string(),
  googleClientSecret: z.string(),
  googleRefreshToken: z.string(),
  serviceAccountJson: z.string(),
  tenantId: z.string(),
  onedriveRootPath: z.string(),
  onedriveClientId: z.string(),
  onedriveClientSecret: z.string(),
  onedriveRefreshToken: z.string(),
  webdavUrl: z.string(),
  webdavUsername: z.string(),
  webdavPassword: z.string(),
  localSubdir: z.string(),
  autoUploadPhotos: z.boolean(),
  backupScheduleEnabled: z.boolean(),
  backupWeekday: z.string(),
  /** In the format "03:30". */
  backupTime: z.string(),
  backupTimezone: z.string(),
  backupRetentionCount: z.string(),
});
export type CloudFields = z.infer<typeof CloudFields>;

type CloudSettings = Omit<CloudConfigInput, 'version' | 'credentials'>;

/** The server never returns secrets. A field that is left empty keeps the stored secret. */
export const noSecrets = {
  googleClientSecret: '',
  googleRefreshToken: '',
  serviceAccountJson: '',
  onedriveClientSecret: '',
  onedriveRefreshToken: '',
  webdavPassword: '',
} as const satisfies Partial<CloudFields>;

export function fillFields(settings: CloudSettings): CloudFields {
  const { provider, configJson } = settings;
  const read = (owner: CloudProvider, name: string) => (provider === owner && configJson[name]) || '';
  return {
    provider,
    enabled: settings.enabled,
    companyFolderName: settings.companyFolderName ?? '',
    googleAuthMode: readAuthMode(settings),
    googleRootFolderId: read('GOOGLE_DRIVE', 'rootFolderId'),
    googleClientId: read('GOOGLE_DRIVE', 'clientId'),
    tenantId: read('ONEDRIVE', 'tenantId') || usualTenant,
    onedriveRootPath: read('ONEDRIVE', 'onedriveRootPath'),
    onedriveClientId: read('ONEDRIVE', 'clientId'),
    webdavUrl: read('WEBDAV', 'webdavUrl'),
    webdavUsername: read('WEBDAV', 'webdavUsername'),
    localSubdir: read('LOCAL_VPS', 'localSubdir'),
    ...noSecrets,
    autoUploadPhotos: settings.autoUploadPhotos,
    backupScheduleEnabled: settings.backupScheduleEnabled,
    backupWeekday: String(settings.backupWeekday),
    backupTime: [settings.backupHour, settings.backupMinute]
      .map((part) => String(part).padStart(2, '0'))
      .join(':'),
    backupTimezone: settings.backupTimezone || usualZone,
    backupRetentionCount: String(settings.backupRetentionCount),
  };
}

/**
 * Returns the account to which the typed secrets belong; undefined if none was typed, or if the provider is unknown.
 * When the form loads a colleague's settings, this account is kept, since the secrets don't fit another one.
 */
export function accountOfSecrets(
  typed: Readonly<Record<keyof CloudFields, unknown>>,
): Partial<CloudFields> | undefined {
  const { data: fields } = CloudFields.safeParse(typed);
  if (!fields || Object.keys(keepFilled(splitOwnFields(fields).secret)).length === 0) return undefined;
  const { provider, googleAuthMode, googleClientId, tenantId, onedriveClientId, webdavUrl, webdavUsername } =
    fields;
  switch (provider) {
    case 'GOOGLE_DRIVE':
      return { provider, googleAuthMode, googleClientId };
    case 'ONEDRIVE':
      return { provider, tenantId, onedriveClientId };
    default:
      return { provider, webdavUrl, webdavUsername };
  }
}

export function readAuthMode({ configJson }: Pick<CloudSettings, 'configJson'>): GoogleAuthMode {
  return configJson.authMode === 'SERVICE_ACCOUNT' ? 'SERVICE_ACCOUNT' : 'OAUTH2';
}

/** Builds the settings to save, with only the values of the selected provider. */
export function buildSaveBody(fields: CloudFields): Omit<CloudConfigInput, 'version'> {
  const { provider } = fields;
  const [hour = 0, minute = 0] = fields.backupTime.split(':').map(Number);
  const { plain, secret } = splitOwnFields(fields);
  const credentials = keepFilled(secret);
  return {
    provider,
    enabled: provider !== 'NONE' && fields.enabled,
    companyFolderName: fields.companyFolderName.trim() || null,
    configJson: keepFilled(plain),
    autoUploadPhotos: fields.autoUploadPhotos,
    backupScheduleEnabled: fields.backupScheduleEnabled,
    backupWeekday: Number(fields.backupWeekday),
    backupHour: hour,
    backupMinute: minute,
    backupTimezone: fields.backupTimezone.trim() || usualZone,
    backupRetentionCount: Number(clampRetention(fields.backupRetentionCount)),
    ...(Object.keys(credentials).length > 0 && { credentials }),
  };
}

/** Converts the fields of the form to the body of the save. */
export const CloudSave = CloudFields.extend({ version: Version })
  .transform(({ version, ...fields }) => ({ version, ...buildSaveBody(fields) }))
  .pipe(CloudConfigInput);

/** Returns the nearest allowed number of backups; "0" if the text isn't a number. */
export function clampRetention(typed: string): string {
  const count = Math.trunc(Number(typed.replace(',', '.')));
  return String(Math.min(mostBackups, Math.max(0, count || 0)));
}

interface OwnFields {
  readonly plain: Readonly<Record<string, string>>;
  readonly secret: Readonly<Record<string, string>>;
}

function splitOwnFields(fields: CloudFields): OwnFields {
  switch (fields.provider) {
    case 'NONE':
      return { plain: {}, secret: {} };
    case 'GOOGLE_DRIVE': {
      const plain = { authMode: fields.googleAuthMode, rootFolderId: fields.googleRootFolderId };
      if (fields.googleAuthMode === 'SERVICE_ACCOUNT') {
        return { plain, secret: { serviceAccountJson: fields.serviceAccountJson } };
      }
      return {
        plain: { ...plain, clientId: fields.googleClientId },
        secret: { clientSecret: fields.googleClientSecret, refreshToken: fields.googleRefreshToken },
      };
    }
    case 'ONEDRIVE':
      return {
        plain: {
          tenantId: fields.tenantId.trim() || usualTenant,
          onedriveRootPath: fields.onedriveRootPath,
          clientId: fields.onedriveClientId,
        },
        secret: { clientSecret: fields.onedriveClientSecret, refreshToken: fields.onedriveRefreshToken },
      };
    case 'WEBDAV':
      return {
        plain: { webdavUrl: fields.webdavUrl, webdavUsername: fields.webdavUsername },
        secret: { webdavPassword: fields.webdavPassword },
      };
    case 'LOCAL_VPS':
      return { plain: { localSubdir: fields.localSubdir }, secret: {} };
  }
}

function keepFilled(members: Readonly<Record<string, string>>): Record<string, string> {
  const trimmed = Object.entries(members).map(([name, value]) => [name, value.trim()] as const);
  return Object.fromEntries(trimmed.filter(([, value]) => value !== ''));
}
