import { expect, it } from 'vitest';
import { previewFolders } from './previewFolders.ts';

it.each([
  [' A/B:C ', 'Musterbau', 'A_B_C'],
  ['  ', 'Musterbau', 'Musterbau'],
  ['  ', '', 'Company'],
])('the typed name %j of the company %j becomes the folder %s', (typed, organization, folder) => {
  const [photos, , backups] = previewFolders(typed, organization);
  expect(photos).toBe(`${folder} / Фото / <Projekt> / PoP | Muffe | KVz / <Nr>`);
  expect(backups).toBe(`${folder} / Бэкапы / Duderedi_${folder}_Backup_YYYY-MM-DD_HHmmss.zip`);
});
