import { apiPath } from '../../core/api/apiPath.ts';
import { buildApiUrl } from '../../core/api/serverClient.ts';
import { AndroidOffer } from '../../core/contracts/appUpdate.ts';
import { App } from '../../core/platform/androidPlugins.ts';
import { isAndroidShell } from '../../core/platform/isAndroidShell.ts';
import { networkStatus } from '../../core/platform/networkStatus.ts';

export interface AndroidUpdate {
  readonly localVersionCode: number;
  readonly localVersionName: string;
  readonly remote: AndroidOffer;
}

/** Returns the server's build if it is newer than the installed one. Undefined if not, or if the check fails. */
export async function checkAndroidUpdate(timeoutMs = 5000): Promise<AndroidUpdate | undefined> {
  if (!isAndroidShell() || !networkStatus.isOnline()) return undefined;
  try {
    const { build, version } = await App.getInfo();
    const localVersionCode = Number.parseInt(build, 10);
    if (!(localVersionCode > 0)) return undefined;
    const remote = await fetchOffer(timeoutMs);
    if (!isNewerBuild(localVersionCode, remote)) return undefined;
    return { localVersionCode, localVersionName: version || '0.0.0', remote };
  } catch {
    return undefined;
  }
}

export function isNewerBuild(installed: number, { versionCode }: Pick<AndroidOffer, 'versionCode'>): boolean {
  return (
    Number.isInteger(installed) && installed > 0 && Number.isInteger(versionCode) && versionCode > installed
  );
}

/**
 * Doesn't use the server client: the request needs no session, so its failure must not affect the session either.
 */
async function fetchOffer(timeoutMs: number): Promise<AndroidOffer> {
  const giveUp = new AbortController();
  const timer = setTimeout(() => giveUp.abort(), timeoutMs);
  try {
    const url = buildApiUrl(apiPath`/app-update/android`);
    const response = await fetch(url, { cache: 'no-store', signal: giveUp.signal });
    if (!response.ok) throw new Error(`The server answered ${response.status}`);
    return AndroidOffer.parse(await response.json());
  } finally {
    clearTimeout(timer);
  }
}
