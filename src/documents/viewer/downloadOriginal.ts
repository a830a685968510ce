import type { ApiPath } from '../../core/api/apiPath.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import { downloadFile } from '../../core/platform/shareOrDownload.ts';

/**
 * Downloads the original PDF. If the service has a separate origin, a link would make the browser leave the
 * application.
 */
export async function downloadOriginal(path: ApiPath): Promise<void> {
  const file = await serverClient.fetchNamedFile(path, 'PDF', 'Plan.pdf', { timeoutMs: REQUEST_TIMEOUT_MS });
  downloadFile(file, file.name);
}
