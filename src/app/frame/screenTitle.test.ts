/*
 * Checks the titles of screens by address, with the German texts as expected values. The rows
 * cover exact titles as well as the fallbacks to a project, an object or the brand.
 */
import { expect, test } from 'vitest';
import { screenTitle } from './screenTitle.ts';

// The 'constructor' rows make sure that a path segment named like a built-in object property gets
// the ordinary fallback. 'unheard-of' shows that a module without a text is titled with its own
// segment.
test.each([
  ['/', 'Duderedi Zuziv'],
  ['/home', 'Duderedi Zuziv'],
  ['/projects/', 'Projekte'],
  ['/materials', 'Materialbestand'],
  ['/settings', 'Einstellungen'],
  ['/admin', 'Verwaltung'],
  ['/admin/pdf', 'Verwaltung'],
  ['/admin/trash', 'Papierkorb'],
  ['/projects/new', 'Neues Projekt'],
  ['/projects/import/S', 'Excel-Import'],
  ['/projects/P', 'Projekt'],
  ['/projects/P/work.title', 'Fortschritt / Restarbeiten'],
  ['/projects/P/members', 'Projekt'],
  ['/projects/P/module/aufmass', 'Aufmaß'],
  ['/projects/P/module/unheard-of', 'unheard-of'],
  ['/projects/P/network-planning/kvz/new', 'Planung'],
  ['/projects/P/kvz', 'KVz-Schränke'],
  ['/projects/P/kvz/new', 'KVz anlegen'],
  ['/projects/P/kvz/K', 'KVz-Schrank'],
  ['/projects/P/kvz/K/photos', 'Fotos'],
  ['/projects/P/kvz/K/constructor', 'KVz-Schrank'],
  ['/projects/P/muffen/M/splice-map', 'Spleißkarte'],
  ['/projects/P/pops/Q/evs', 'EVS-Felder'],
  ['/projects/P/pops/Q/evs/E', 'EVS-Feld'],
  ['/projects/P/documents/D', 'Dokumente'],
  ['/browse/kvz', 'Duderedi Zuziv'],
  ['/constructor', 'Duderedi Zuziv'],
])('%s is titled %s', (path, title) => {
  expect(screenTitle(path)).toBe(title);
});
