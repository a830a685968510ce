import type { Locator } from '@playwright/test';

const fields = ['checkbox', 'combobox', 'radio', 'searchbox', 'spinbutton', 'textbox'];
const groups = ['dialog', 'form', 'group', 'region'];

/** Returns the fields that a screen reader describes alike: with the same name, in groups with the same names. */
export async function findEqualFields(place: Locator): Promise<readonly string[]> {
  const seen = new Set<string>();
  const equal = new Set<string>();
  let around: readonly { readonly depth: number; readonly name: string }[] = [];
  for (const line of (await place.ariaSnapshot()).split('\n')) {
    const [, indent = '', role = '', name = ''] = /^( *)- '?(\w+)(?: "((?:[^"\\]|\\.)*)")?/.exec(line) ?? [];
    around = around.filter(({ depth }) => depth < indent.length);
    if (groups.includes(role)) around = [...around, { depth: indent.length, name }];
    if (!fields.includes(role)) continue;
    const described = [...around.map((group) => group.name), `${role} ${name}`].filter(Boolean).join(' > ');
    (seen.has(described) ? equal : seen).add(described);
  }
  return [...equal];
}
