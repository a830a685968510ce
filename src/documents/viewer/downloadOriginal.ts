import { ApiError } from '../../core/api/ApiError.ts';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import { downloadFile } from '../../core/platform/shareOrDownload.ts';

/** Not by a link: where the service has an origin of its own, browsers would leave the application for the file. */
export async function downloadOriginal(path: ApiPath): Promise<void> {
  const file = await serverClient.fetchNamedFile(path, 'Plan.pdf', { timeoutMs: REQUEST_TIMEOUT_MS });
  // A hotspot or gateway answers with a page of its own.
  const isPdf = (await file.slice(0, 1024).text()).includes('%PDF');
  if (!isPdf) throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
  downloadFile(file, file.name);
}
