const REVOKE_AFTER_MS = 60_000;

/** Shares a file with another app if the platform supports that. Downloads it otherwise. */
export async function shareOrDownload(
  content: Blob,
  name: string,
  title: string,
): Promise<'shared' | 'downloaded'> {
  const file = new File([content], name, { type: content.type });
  if (navigator.canShare?.({ files: [file] })) {
    try {
      await navigator.share({ title, files: [file] });
      return 'shared';
    } catch (error) {
      // A user who closes the share sheet doesn't want a download instead.
      if (error instanceof DOMException && error.name === 'AbortError') return 'shared';
    }
  }
  downloadFile(content, name);
  return 'downloaded';
}

/** Saves a file to the user's downloads. */
export function downloadFile(content: Blob, name: string): void {
  const url = URL.createObjectURL(content);
  const link = document.createElement('a');
  Object.assign(link, { href: url, download: name, rel: 'noopener' });
  try {
    document.body.append(link);
    link.click();
  } finally {
    link.remove();
    // Delayed, since the browser reads the file only after the click.
    setTimeout(() => URL.revokeObjectURL(url), REVOKE_AFTER_MS);
  }
}
