import { GoogleAuthMode } from '../../src/core/contracts/cloudStorage.ts';
import { Refusal } from '../Refusal.ts';
import type { CloudFault, CloudRecord, CloudSettings } from '../records/cloud.ts';

export function requireProvider({ settings }: CloudRecord): void {
  if (settings.provider === 'NONE' || !settings.enabled) {
    throw new Refusal(409, 'CLOUD_PROVIDER_NOT_CONFIGURED');
  }
}

/**
 * The secrets that a provider needs. `key` differs for each provider and sign-in method, since each has its own
 * secrets.
 */
export function describeCredentials({
  provider,
  configJson,
}: Pick<CloudSettings, 'provider' | 'configJson'>): {
  readonly key: string;
  readonly members: readonly string[];
} {
  if (provider === 'WEBDAV') return { key: provider, members: ['webdavPassword'] };
  if (provider === 'ONEDRIVE') return { key: provider, members: ['clientSecret', 'refreshToken'] };
  if (provider !== 'GOOGLE_DRIVE') return { key: provider, members: [] };
  return configJson.authMode === GoogleAuthMode.enum.SERVICE_ACCOUNT
    ? { key: 'GOOGLE_DRIVE SERVICE_ACCOUNT', members: ['serviceAccountJson'] }
    : { key: 'GOOGLE_DRIVE OAUTH2', members: ['clientSecret', 'refreshToken'] };
}

/** Whether all secrets that the current provider needs are stored. */
export function hasCredentials({ settings, credentials }: CloudRecord): boolean {
  const { key, members } = describeCredentials(settings);
  const stored = credentials.get(key) ?? {};
  return members.length > 0 && members.every((member) => member in stored);
}

/** Simulates the provider's answer, since the development server never contacts a real one. Null means success. */
export function findFault(cloud: CloudRecord): CloudFault | null {
  const { settings, credentials } = cloud;
  if (settings.provider === 'NONE') return 'NO_PROVIDER';
  if (!settings.enabled) return 'SWITCHED_OFF';
  const { key, members } = describeCredentials(settings);
  if (members.length > 0 && !hasCredentials(cloud)) return 'CREDENTIALS_MISSING';
  return Object.values(credentials.get(key) ?? {}).includes('WRONG') ? 'CREDENTIALS_REFUSED' : null;
}
