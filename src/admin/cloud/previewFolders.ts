const noName = 'Company';

/** Where the company's files will lie. The folders are called the same in both languages, as the server names them. */
export function previewFolders(typedName: string, organizationName: string): readonly string[] {
  const folder = nameFolder(typedName.trim() || organizationName || noName);
  return [
    `${folder} / Фото / <Projekt> / PoP | Muffe | KVz / <Nr>`,
    `${folder} / Отчёты / <Projekt> / Duderedi_..._Arbeitsbericht.xlsx`,
    `${folder} / Бэкапы / Duderedi_${folder}_Backup_YYYY-MM-DD_HHmmss.zip`,
  ];
}

/** No provider takes these characters in a name. */
function nameFolder(name: string): string {
  return name.replace(/[/\\:*?"<>|]/g, '_').trim() || noName;
}
