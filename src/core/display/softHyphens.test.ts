import { expect, it } from 'vitest';
import { softHyphens } from './softHyphens.ts';

it.each([
  ['Installationsmeilenstein', 'Installations-meilenstein'],
  ['Kabellängenmarkierung angebracht', 'Kabel-längen-markierung angebracht'],
  ['Synchronisierungskonflikte', 'Synchronisierungs-konflikte'],
  ['Pflichtspleißungen', 'Pflichtspleißungen'],
  ['Планирование', 'Пла-ни-ро-ва-ние'],
  ['Микротрубные', 'Микротруб-ные'],
  ['KVz 1 · Lindenallee', 'KVz 1 · Lindenallee'],
])('softHyphens lets "%s" break as "%s"', (text, marked) => {
  expect(softHyphens(text).replaceAll('\u00ad', '-')).toBe(marked);
});
