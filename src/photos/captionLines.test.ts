import { expect, test } from 'vitest';
import { DEFAULT_PHOTO_CAPTION, type GpsFix, type PhotoCaption } from '../core/contracts/photos.ts';
import { captionLines } from './captionLines.ts';

const capturedAt = '2024-05-01T12:34:56.000Z';
const moment = new Date(capturedAt);
const fix: GpsFix = {
  latitude: 52.5,
  longitude: 13.4050001,
  accuracy: 12.4,
  measuredAt: capturedAt,
  source: 'GEOLOCATION_API',
};

function linesOf(caption: Partial<PhotoCaption>, gps: GpsFix | null = fix, language = 'de') {
  return captionLines({
    caption: { ...DEFAULT_PHOTO_CAPTION, company: 'Tiefbau Müller', ...caption },
    label: 'KVz 12A07',
    capturedAt,
    gps,
    language,
    unavailableLabel: 'ohne Standort',
    approximateLabel: 'ungenau',
  });
}

test('returns everything that the company wants below a photo, in order', () => {
  expect(linesOf({})).toEqual([
    'Tiefbau Müller',
    'KVz 12A07',
    `${moment.toLocaleDateString('de-DE')} · ${moment.toLocaleTimeString('de-DE')}`,
    '52.500000, 13.405000',
    'GPS ±12 m',
  ]);
});

test.each([
  ['returns no lines if the caption is switched off', { enabled: false }, fix, []],
  [
    'returns no lines if the company has selected none',
    { company: '', object: false, date: false, time: false, coordinates: false, accuracy: false },
    fix,
    [],
  ],
  [
    'says if there is no position',
    { object: false, date: false, time: false },
    null,
    ['Tiefbau Müller', 'ohne Standort'],
  ],
  [
    'marks an inaccurate position',
    { company: '', object: false, date: false, time: false, coordinates: false },
    { ...fix, accuracy: 150 },
    ['ungenau · GPS ±150 m'],
  ],
] as const)('%s', (_name, caption, gps, lines) => {
  expect(linesOf(caption, gps)).toEqual(lines);
});

test('writes the date in the format of the user’s language', () => {
  const [, , line] = linesOf({ time: false }, fix, 'ru');
  expect(line).toBe(moment.toLocaleDateString('ru-RU'));
});

test('shortens a line of more than 90 characters', () => {
  const [whole] = linesOf({ company: 'x'.repeat(90) });
  const [cut] = linesOf({ company: 'x'.repeat(95) });
  expect(whole).toBe('x'.repeat(90));
  expect(cut).toBe(`${'x'.repeat(87)}…`);
});
