import { ApiError } from '../../core/api/ApiError.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { DocumentUploadInput } from '../../core/contracts/documents.ts';

/** Sends a file as it is; what is said of it goes along in a header. */
export async function sendPdf(
  { path, timeoutMs }: Pick<ServerWrite, 'path' | 'timeoutMs'>,
  file: File,
  metadata: DocumentUploadInput,
): Promise<unknown> {
  // One that was changed or moved since it was chosen would else look like a lost connection.
  const bytes = await file.arrayBuffer().catch(() => {
    throw new ApiError(400, 'PDF_NOT_AVAILABLE');
  });
  return serverClient.apiFetch(path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/pdf', 'X-Document-Metadata': encodeDocumentMetadata(metadata) },
    body: bytes,
    timeoutMs,
  });
}

/** JSON as a header can carry it, whatever letters it holds: in base64url, without padding. */
export function encodeDocumentMetadata(metadata: DocumentUploadInput): string {
  const bytes = new TextEncoder().encode(JSON.stringify(metadata));
  return btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');
}
