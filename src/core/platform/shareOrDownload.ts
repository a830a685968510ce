const REVOKE_AFTER_MS = 60_000;

/** Hands a file to the user: to another application where the platform can, else as a download. */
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
      // Whoever closes the choice of applications doesn't want the file elsewhere.
      if (error instanceof DOMException && error.name === 'AbortError') return 'shared';
    }
  }
  downloadFile(content, name);
  return 'downloaded';
}

/** Puts a file among the user's downloads. */
export function downloadFile(content: Blob, name: string): void {
  const url = URL.createObjectURL(content);
  const link = document.createElement('a');
  Object.assign(link, { href: url, download: name, rel: 'noopener' });
  try {
    document.body.append(link);
    link.click();
  } finally {
    link.remove();
    // The browser reads it after the click.
    setTimeout(() => URL.revokeObjectURL(url), REVOKE_AFTER_MS);
  }
}
