import { expect, it } from 'vitest';
import type { ImportEntryKind } from '../../core/contracts/enumerations.ts';
import { entryTitle } from './entryLabel.ts';

const id = 'de000000-0000-4000-8000-000000000001';

it.each<[title: string, kind: ImportEntryKind, fields: Record<string, unknown>]>([
  ['KVz · 301', 'Kvz', { number: '301', designation: 'x' }],
  ['Muffe · M9', 'Muffe', { designation: 'M9' }],
  ['Spleißpaar · VK 9 · Bd 4', 'SpliceAssignment', { cableDesignation: 'VK 9', tubeNumber: 4 }],
  ['Spleißpaar · Bd 4', 'SpliceAssignment', { tubeNumber: 4 }],
  ['Schacht', 'Schacht', {}],
  ['Schacht', 'Schacht', { number: id }],
])('gives an entry the title "%s"', (title, objectType, fields) => {
  expect(entryTitle({ objectType, fields })).toBe(title);
});
