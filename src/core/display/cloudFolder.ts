/** The subfolders of a company's cloud folder, the same in every language. */
export const CLOUD_FOLDERS = { photos: 'Фото', reports: 'Отчёты', backups: 'Бэкапы' } as const;

/** Returns the name of a company's cloud folder: the name that the company has chosen, or else its own name. */
export function nameCloudFolder(chosenName: string | null, organizationName: string): string {
  const name = chosenName?.trim() || organizationName || 'Company';
  return name.replace(/[/\\:*?"<>|]/g, '_').trim() || 'Company';
}
