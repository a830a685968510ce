import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';

// Each module may only import from itself and from modules in later lines, not from others in the same line.
// Modules that aren't listed can't be imported by those that are.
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

/** Lists imports from modules above or in the same line, and from modules that aren't listed. */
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

/** Lists exports with the same name as one in `sharedModules`, since readers would confuse the two. */
export function findDuplicateNames() {
  // An `onDemand.ts` exports lazily loaded components under their own names.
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

/** Returns the first folder or file of a path. For a path outside the tree, this includes the leading "../". */
function moduleOf(path) {
  return path.match(/^(\.\.\/)*[^/]+/)[0];
}

function importsOf(text) {
  const matches = text.matchAll(/(?:from|import)\s*\(?\s*['"]([^'"]+)['"]/g);
  return [...matches].map((match) => match[1]);
}

/** Returns each exported name once, also if a contract and its type share it. */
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
