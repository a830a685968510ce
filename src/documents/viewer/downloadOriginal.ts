import { ApiError } from '../../core/api/ApiError.ts';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import { downloadFile } from '../../core/platform/shareOrDownload.ts';

/**
 * Downloads the original PDF. If the service has a separate origin, a link would make the browser leave the
 * application.
 */
export async function downloadOriginal(path: ApiPath): Promise<void> {
  const file = await serverClient.fetchNamedFile(path, 'Plan.pdf', { timeoutMs: REQUEST_TIMEOUT_MS });
  // A hotspot or gateway may have answered with a web page.
  const isPdf = (await file.slice(0, 1024).text()).includes('%PDF');
  if (!isPdf) throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
  downloadFile(file, file.name);
}
