/** What a company's folder in the cloud is divided into, in every language. */
export const CLOUD_FOLDERS = { photos: 'Фото', reports: 'Отчёты', backups: 'Бэкапы' } as const;

/** The name of a company's own folder in the cloud: the one it has chosen, or else its own name. */
export function nameCloudFolder(chosenName: string | null, organizationName: string): string {
  const name = chosenName?.trim() || organizationName || 'Company';
  return name.replace(/[/\\:*?"<>|]/g, '_').trim() || 'Company';
}
