import { CLOUD_FOLDERS, nameCloudFolder } from '../../core/display/cloudFolder.ts';

/** Returns the folders in which the company's files will be stored. */
export function previewFolders(typedName: string, organizationName: string): readonly string[] {
  const folder = nameCloudFolder(typedName, organizationName);
  const { photos, reports, backups } = CLOUD_FOLDERS;
  return [
    `${folder} / ${photos} / <Projekt> / PoP | Muffe | KVz / <Nr>`,
    `${folder} / ${reports} / <Projekt> / Duderedi_..._Arbeitsbericht.xlsx`,
    `${folder} / ${backups} / Duderedi_${folder}_Backup_YYYY-MM-DD_HHmmss.zip`,
  ];
}
