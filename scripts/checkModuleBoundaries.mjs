import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';

// Each module imports only from modules of a later line, and from itself. Modules of one line know nothing of each other.
// What stands in no line is open to none of them.
const modules = {
  src: [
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
  ],
  server: [
    ['requests'],
    ['demo'],
    ['http'],
    ['TestControls.ts'],
    ['audit', 'project-imports'],
    ['document-imports', 'editing', 'operations', 'reports'],
    ['accounts', 'cloud'],
    ['changes'],
    ['documents'],
    ['views'],
    ['plans'],
    ['Store.ts'],
    ['LoginLimit.ts', 'StoredFiles.ts', 'UploadReader.ts', 'records'],
    ['Change.ts', 'Refusal.ts', 'findDemoRecord.ts'],
    ['../src'],
  ],
};

/** Imports that go up, sideways, or out of the client into what is not shipped. */
export function findForbiddenImports() {
  return Object.entries(modules).flatMap(([tree, lines]) => {
    const lineOf = new Map(lines.flatMap((names, line) => names.map((name) => [name, line])));
    return filesBelow(tree).flatMap((file) => {
      const module = moduleOf(relative(tree, file));
      return importsOf(readFileSync(file, 'utf8'))
        .filter((path) => path.startsWith('.'))
        .map((path) => relative(tree, join(dirname(file), path)))
        .filter((target) => !isAllowed(lineOf, module, moduleOf(target)))
        .map((target) => `${file} imports ${join(tree, target)}`);
    });
  });
}

const sharedModules = ['core', 'editing'];

/** Exports that are called like something in a module that all others share: who reads the name can't tell which it is. */
export function findDuplicateNames() {
  // What loads on demand keeps its name in the file that loads it.
  const files = filesBelow('src').filter((file) => !file.endsWith('/onDemand.ts'));
  const exported = files.flatMap((file) =>
    exportsOf(readFileSync(file, 'utf8')).map((name) => ({ name, file })),
  );
  const shared = exported.filter(({ file }) => sharedModules.includes(moduleOf(relative('src', file))));
  const homes = new Map(shared.map(({ name, file }) => [name, file]));
  return exported
    .filter(({ name, file }) => homes.has(name) && homes.get(name) !== file)
    .map(({ name, file }) => `${name} in ${file} and in ${homes.get(name)}`);
}

function isAllowed(lineOf, module, target) {
  if (target === module || !lineOf.has(module)) return true;
  return (lineOf.get(target) ?? -1) > lineOf.get(module);
}

/** The first folder or file of a path; what lies outside begins with "../". */
function moduleOf(path) {
  return path.match(/^(\.\.\/)*[^/]+/)[0];
}

function importsOf(text) {
  const matches = text.matchAll(/(?:from|import)\s*\(?\s*['"]([^'"]+)['"]/g);
  return [...matches].map((match) => match[1]);
}

/** By name; a contract and its type are one thing. */
function exportsOf(text) {
  const single = text.matchAll(
    /^export (?:async )?(?:const|let|function\*?|class|interface|type|enum) (\w+)/gm,
  );
  const unpacked = text.matchAll(/^export const \{([^}]*)\}/gm);
  const names = [...single, ...unpacked].flatMap(([, found]) => found.match(/\w+/g) ?? []);
  return [...new Set(names)];
}

function filesBelow(folder) {
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) return filesBelow(path);
    return /\.tsx?$/.test(entry.name) && !/\.test\.tsx?$/.test(entry.name) ? [path] : [];
  });
}
