import { ApiError } from '../../core/api/ApiError.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { DocumentUploadInput } from '../../core/contracts/documents.ts';

/** Uploads a file. Its metadata is sent in a header. */
export async function sendPdf(
  { path, timeoutMs }: Pick<ServerWrite, 'path' | 'timeoutMs'>,
  file: File,
  metadata: DocumentUploadInput,
): Promise<unknown> {
  // Read the file first: if it was changed or moved since it was chosen, the upload would fail like a lost
  // connection.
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

/** Encodes the metadata as base64url without padding, since headers can't contain all characters. */
export function encodeDocumentMetadata(metadata: DocumentUploadInput): string {
  const bytes = new TextEncoder().encode(JSON.stringify(metadata));
  return btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');
}
