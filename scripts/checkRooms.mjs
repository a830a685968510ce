import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';

// Each room imports only from rooms of a later line, and from itself. Rooms of one line know nothing of each other.
const rooms = [
  ['main.tsx'],
  ['app'],
  ['admin', 'project-import'],
  ['network-planning'],
  ['objects'],
  ['field-work'],
  ['documents'],
  ['splice-plans'],
  ['views'],
  ['photos'],
  ['editing'],
  ['offline'],
  ['core'],
  ['translations'],
];
const lineOf = new Map(rooms.flatMap((names, line) => names.map((name) => [name, line])));

/** Imports that go up, sideways, or out of the client into what is not shipped. */
export function findForbiddenImports(folder = 'src') {
  return filesBelow(folder).flatMap((file) => {
    const room = roomOf(relative(folder, file));
    return importsOf(readFileSync(file, 'utf8'))
      .filter((path) => path.startsWith('.'))
      .map((path) => relative(folder, join(dirname(file), path)))
      .filter((target) => !isAllowed(room, target))
      .map((target) => `${file} imports ${target}`);
  });
}

function isAllowed(room, target) {
  if (target.startsWith('..')) return false;
  const targetRoom = roomOf(target);
  if (targetRoom === room || !lineOf.has(room)) return true;
  return (lineOf.get(targetRoom) ?? -1) > lineOf.get(room);
}

function roomOf(path) {
  return path.split('/')[0];
}

function importsOf(text) {
  const matches = text.matchAll(/(?:from|import)\s*\(?\s*['"]([^'"]+)['"]/g);
  return [...matches].map((match) => match[1]);
}

function filesBelow(folder) {
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) return filesBelow(path);
    return /\.tsx?$/.test(entry.name) && !/\.test\.tsx?$/.test(entry.name) ? [path] : [];
  });
}
