import { expect, it } from 'vitest';
import { readPrinted } from './printedText.ts';

const pieces = [
  { str: 'Muffe M9,', transform: [10, 0, 0, 10, 100, 700], width: 50, height: 10 },
  { str: ' ', transform: [10, 0, 0, 10, 150, 700], width: 3, height: 0 },
  { str: 'Schacht S40', transform: [10, 0, 0, 10, 153, 700], width: 60, height: 10 },
  // Printed upwards.
  { str: 'HK 9', transform: [0, 10, -10, 0, 500, 100], width: 40, height: 10 },
];

it.each([
  ['Muffe M9, Schacht S40', { x: 0.1, y: 0.1, width: 0.4, height: 0.05 }],
  ['Schacht S40', { x: 0.25, y: 0.1, width: 0.4, height: 0.05 }],
  ['HK 9', { x: 0.78, y: 0.8, width: 0.1, height: 0.1 }],
  ['', { x: 0.1, y: 0.2, width: 0.8, height: 0.3 }],
])('finds "%s" in a part of the page', (text, part) => {
  expect(readPrinted(pieces, [0, 0, 600, 800])(part)).toBe(text);
});
