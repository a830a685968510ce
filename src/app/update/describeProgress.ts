import { formatPercent } from '../../core/display/formatPercent.ts';
import type { DownloadProgress } from '../../core/platform/androidPlugins.ts';

/** Describes a download, such as "42 % (12.0 / 28.5 MB)". Unknown parts are left out. */
export function describeProgress({ progress, downloadedBytes, totalBytes }: DownloadProgress): string {
  const percent = progress >= 0 ? formatPercent(progress) : '';
  return `${percent} ${describeSize(downloadedBytes, totalBytes)}`.trim();
}

export function formatMegabytes(bytes: number): string {
  return (bytes / (1024 * 1024)).toFixed(1);
}

function describeSize(downloadedBytes: number, totalBytes: number): string {
  if (totalBytes > 0) return `(${formatMegabytes(downloadedBytes)} / ${formatMegabytes(totalBytes)} MB)`;
  return downloadedBytes > 0 ? `(${formatMegabytes(downloadedBytes)} MB)` : '';
}
