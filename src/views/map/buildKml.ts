/*
 * Turns a map into the text of a KML document: one style per pin colour, then one folder per kind
 * of object with a placemark for each object that has coordinates. `buildKml` collects the lines,
 * `placemarkLines` fills in a single object, and the style and description come from functions
 * that can also be called alone. Text from the map passes through `escapeXml` exactly once, where
 * it is put into an element, so the description and name functions return plain text.
 * `safeFileName` is independent of this and serves the caller that names the file.
 */
import type { MapModel, MapObject } from '../../core/contracts/mapModel.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { hasCoordinates } from './mapModelFromPackage.ts';
import { nameMapObject } from './nameMapObject.ts';

/** In the order alpha, blue, green, red. */
const colorByStyle = {
  'placemark-blue': 'ffda701e',
  'placemark-orange': 'ff0677d9',
  'placemark-green': 'ff699605',
  'placemark-yellow': 'ff08b3ea',
  'placemark-gray': 'ff8b7464',
} as const;
/**
 * The keys are also the ids of the written styles, so `placemarkStyle` can't return a style that
 * the document lacks.
 */
type PlacemarkStyle = keyof typeof colorByStyle;

/**
 * Sets the order of the folders in the file. An object whose kind isn't listed here would be left
 * out.
 */
const folders = [
  ['Pop', 'PoP / MFG'],
  ['Muffe', 'Muffe / Schacht'],
  ['Kvz', 'KVz'],
] as const;

/**
 * Writes the map as a KML file for navigation apps. They load the pin from `icon`, which must therefore be an
 * absolute URL, and tint it. They show `note` with the project's name.
 */
export function buildKml({ project, objects }: MapModel, icon: string, note?: string): string {
  // Must come before the placemarks are written, since they insert both coordinates unchecked and
  // would otherwise print `null`.
  const placed = objects.filter(hasCoordinates);
  const lines = [
    '<?xml version="1.0" encoding="UTF-8"?>',
    '<kml xmlns="http://www.opengis.net/kml/2.2">',
    '<Document>',
    `  <name>${escapeXml(project.name)}</name>`,
    ...(note ? [`  <description>${escapeXml(note)}</description>`] : []),
    ...Object.entries(colorByStyle).flatMap(([id, color]) => styleLines(id, color, icon)),
    ...folders.flatMap(([kind, name]) => [
      '  <Folder>',
      `    <name>${escapeXml(name)}</name>`,
      ...placed.filter((object) => object.kind === kind).flatMap(placemarkLines),
      '  </Folder>',
    ]),
    '</Document>',
    '</kml>',
  ];
  return `${lines.join('\n')}\n`;
}

/**
 * `id` and `color` come from the table above and need no escaping, but a URL may contain `&`.
 */
function styleLines(id: string, color: string, icon: string): readonly string[] {
  return [
    `  <Style id="${id}">`,
    '    <IconStyle>',
    `      <color>${color}</color>`,
    '      <scale>1.1</scale>',
    `      <Icon><href>${escapeXml(icon)}</href></Icon>`,
    '    </IconStyle>',
    '  </Style>',
  ];
}

/**
 * KML expects the longitude first, then the latitude and the altitude: latitude 52.5 and longitude
 * 13.4 become `13.4,52.5,0`.
 */
function placemarkLines(object: MapObject): readonly string[] {
  return [
    '    <Placemark>',
    `      <name>${escapeXml(nameMapObject(object))}</name>`,
    `      <styleUrl>#${placemarkStyle(object)}</styleUrl>`,
    `      <description>${escapeXml(placemarkDescription(object))}</description>`,
    `      <Point><coordinates>${object.longitude},${object.latitude},0</coordinates></Point>`,
    '    </Placemark>',
  ];
}

/**
 * The kind is tested before the status, so only cabinets are coloured by progress. A status that
 * isn't named here gives gray.
 */
export function placemarkStyle({ kind, status }: MapObject): PlacemarkStyle {
  if (kind === 'Pop') return 'placemark-blue';
  if (kind === 'Muffe') return 'placemark-orange';
  if (status === 'COMPLETED') return 'placemark-green';
  const isBegun = ['IN_PROGRESS', 'COMPLETED_WITH_ISSUES', 'ACTIVE'].includes(status);
  return isBegun ? 'placemark-yellow' : 'placemark-gray';
}

/**
 * The result is plain text with line breaks and still has to be escaped. If the name has fallen
 * back to the address, the address appears twice.
 */
export function placemarkDescription(object: MapObject): string {
  const address = cleanLabel(object.address, '');
  const lines = [`${describeKind(object)}: ${nameMapObject(object)}`];
  if (address) lines.push(`Address: ${address}`);
  lines.push(`Status: ${object.status}`);
  // Tests the type rather than the truth of the value, so a cabinet with 0 planned cassettes still
  // gets its line, `0/0`.
  if (object.kind === 'Kvz' && typeof object.plannedCassettes === 'number') {
    lines.push(`Cassettes: ${object.installedCassettes ?? 0}/${object.plannedCassettes}`);
  }
  if (object.comments.length > 0) lines.push('', 'Comments:');
  // Takes the first three as they stand, so the list must already be sorted from newest to oldest.
  // The time is cut out of the string without converting its zone: `2026-05-04T08:15:30.000Z`
  // becomes `2026-05-04 08:15`.
  for (const { createdAt, authorName, text } of object.comments.slice(0, 3)) {
    lines.push(`- [${createdAt.slice(0, 16).replace('T', ' ')}] ${authorName}: ${text}`);
  }
  return lines.join('\n');
}

function describeKind(object: MapObject): string {
  if (object.kind === 'Pop') return object.physicalType === 'MFG' ? 'MFG' : 'PoP';
  return object.kind === 'Muffe' ? 'Muffe / Schacht' : 'KVz';
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: XML documents must not contain them
const forbiddenInXml = /[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]/g;

/**
 * `&` must be replaced before the others, or the `&` of their entities would be escaped again and
 * `<` would end up as `&amp;lt;`.
 */
export function escapeXml(text: string): string {
  return text
    .replace(forbiddenInXml, '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&apos;');
}

/** Converts a project's name into a file name that every file system accepts. */
export function safeFileName(name: string): string {
  // NFKD splits `ü` into `u` and a combining mark, which the next step removes. Without this
  // order, the whole letter would become an underscore.
  const stem = name
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[^A-Za-z0-9._-]+/g, '_')
    .replace(/^_+|_+$/g, '');
  // A name without a usable character, such as `__!? `, is empty by now and becomes `Project`.
  return stem.slice(0, 80) || 'Project';
}
