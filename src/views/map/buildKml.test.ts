/*
 * Checks the KML text of the map export, first line by line for a small map and then through the
 * helpers for descriptions, styles, XML escaping and file names. The sample objects are spread
 * with changes wherever a test needs other coordinates, comments or states, so the samples
 * themselves stay as they are. `writeKml` wraps them in a map whose project name needs escaping.
 */
import { expect, test } from 'vitest';
import type { MapModel, MapObject } from '../../core/contracts/mapModel.ts';
import { buildKml, escapeXml, placemarkDescription, placemarkStyle, safeFileName } from './buildKml.ts';

const recordId = '3f0c8a4e-5b1d-4c2e-9f6a-7d8e9b0a1c2d';
const common = { address: '', latitude: 52.5, longitude: 13.4, version: 1, comments: [] };
const pop: MapObject = {
  ...common,
  ...{ id: 'p', kind: 'Pop', coordKind: 'Pop', coordTargetId: 'p', label: 'PoP & <Nord>', designation: '' },
  ...{ physicalType: 'MFG', installationComplete: true, status: 'COMPLETED' },
};
/**
 * The label holds a record id, which must not reach the user, so the expected name falls back to
 * the address `Ring 1`.
 */
const muffe: MapObject = {
  ...common,
  ...{ id: 'm', kind: 'Muffe', coordKind: 'Schacht', coordTargetId: 's', designation: '', schachtVersion: 1 },
  ...{ label: `INTERNAL-${recordId}`, address: 'Ring 1', status: 'NOT_STARTED' },
};
/**
 * With a record id as its label and no address, only the kind is left to name it, hence the
 * expected `KVz`.
 */
const kvz: MapObject = {
  ...common,
  ...{ id: 'k', kind: 'Kvz', coordKind: 'Kvz', coordTargetId: 'k', label: recordId, number: '' },
  ...{ status: 'IN_PROGRESS', plannedCassettes: 12 },
};
const comment = (text: string) => ({
  ...{ id: text, text, createdAt: '2026-05-04T08:15:30.000Z', authorName: 'Anna' },
});

function writeKml(...objects: readonly MapObject[]): string {
  // The counts can stay at zero, since `buildKml` goes by the list of objects and doesn't read
  // them.
  const counts = { totalObjects: 0, geocodedObjects: 0, missingCoordinatesObjects: 0 };
  const project = { id: 'x', name: 'Nord & Süd', locality: '', status: 'ACTIVE' } as const;
  return buildKml({ project, counts, objects: [...objects] } satisfies MapModel, 'https://a.example/pin.png');
}

test('writes styles, and a folder for each kind with the objects that have coordinates', () => {
  // The cabinet without a latitude must be left out, while the closure at latitude 0 must stay,
  // since zero is a valid coordinate.
  const lines = writeKml(pop, { ...kvz, latitude: null }, { ...muffe, latitude: 0, longitude: -0.5 }).split(
    '\n',
  );

  expect(lines.slice(0, 11)).toEqual([
    '<?xml version="1.0" encoding="UTF-8"?>',
    '<kml xmlns="http://www.opengis.net/kml/2.2">',
    '<Document>',
    '  <name>Nord &amp; Süd</name>',
    '  <Style id="placemark-blue">',
    '    <IconStyle>',
    '      <color>ffda701e</color>',
    '      <scale>1.1</scale>',
    '      <Icon><href>https://a.example/pin.png</href></Icon>',
    '    </IconStyle>',
    '  </Style>',
  ]);
  // Four opening lines and five styles of seven lines come first, so the folders start at index
  // 39. A description contains line breaks and therefore covers several entries here. The
  // cabinets' folder is written even though it is empty.
  expect(lines.slice(39)).toEqual([
    '  <Folder>',
    '    <name>PoP / MFG</name>',
    '    <Placemark>',
    '      <name>PoP &amp; &lt;Nord&gt;</name>',
    '      <styleUrl>#placemark-blue</styleUrl>',
    '      <description>MFG: PoP &amp; &lt;Nord&gt;',
    'Status: COMPLETED</description>',
    '      <Point><coordinates>13.4,52.5,0</coordinates></Point>',
    '    </Placemark>',
    '  </Folder>',
    '  <Folder>',
    '    <name>Muffe / Schacht</name>',
    '    <Placemark>',
    '      <name>Ring 1</name>',
    '      <styleUrl>#placemark-orange</styleUrl>',
    '      <description>Muffe / Schacht: Ring 1',
    'Address: Ring 1',
    'Status: NOT_STARTED</description>',
    '      <Point><coordinates>-0.5,0,0</coordinates></Point>',
    '    </Placemark>',
    '  </Folder>',
    '  <Folder>',
    '    <name>KVz</name>',
    '  </Folder>',
    '</Document>',
    '</kml>',
    '',
  ]);
});

test('describes an object with its three newest comments, and never by its record id', () => {
  // These have the same time and the function doesn't sort, so the first three in the list are
  // expected and `vier` is dropped.
  const comments = ['Deckel klemmt', 'zwei\nZeilen', 'drei', 'vier'].map(comment);
  expect(placemarkDescription({ ...kvz, comments }).split('\n')).toEqual([
    'KVz: KVz',
    'Status: IN_PROGRESS',
    'Cassettes: 0/12',
    '',
    'Comments:',
    '- [2026-05-04 08:15] Anna: Deckel klemmt',
    '- [2026-05-04 08:15] Anna: zwei',
    'Zeilen',
    '- [2026-05-04 08:15] Anna: drei',
  ]);
});

test.each([
  ['COMPLETED', 'placemark-green'],
  ['COMPLETED_WITH_ISSUES', 'placemark-yellow'],
  ['NOT_STARTED', 'placemark-gray'],
])('marks a cabinet in state %s with %s', (status, style) => {
  expect(placemarkStyle({ ...kvz, status })).toBe(style);
});

test('escapes markup and removes characters that XML forbids', () => {
  expect(escapeXml(`a\u0007\u0000\uffff&<b>"'\t\n`)).toBe('a&amp;&lt;b&gt;&quot;&apos;\t\n');
});

// `ß` has no decomposition, so it becomes an underscore together with the space after it, whereas
// `ü` loses only its dots. The last name has 81 characters after the replacement and is cut to 80,
// which leaves the underscore at its end.
test.each([
  ['Neuß Süd', 'Neu_Sud'],
  ['__!? ', 'Project'],
  ['../Größe', '.._Gro_e'],
  [`${'a'.repeat(79)} b`, `${'a'.repeat(79)}_`],
])('turns the project name %j into the file name %j', (name, stem) => {
  expect(safeFileName(name)).toBe(stem);
});
