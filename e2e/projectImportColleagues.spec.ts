import type { Locator, Page } from '@playwright/test';
import { EngineeringReview } from '../src/core/contracts/engineeringReview.ts';
import { expect, signIn, test } from './fixtures.ts';

test('two users can correct the same import without overwriting each other’s changes', {
  tag: '@project-import',
}, async ({ page, browser, baseURL, server }) => {
  test.setTimeout(180_000);
  const draft = [...server.store.records.imports.values()].find(({ source }) =>
    source.fileName.includes('Ulmenhof'),
  );
  const address = `/projects/import/${draft?.id}`;
  const colleague = await (await browser.newContext({ baseURL })).newPage();
  await signIn(page, 'office');
  await signIn(colleague, 'office2');
  await page.goto(address);

  const distribution = await openEditor(page, 'EVS-Positionen nicht zugewiesen (HK 4)', 'EVS zuweisen');
  await place(distribution, 1, '4', '1', 'A');
  await place(distribution, 2, '4', '1', 'B');
  await check(distribution).click();
  await expect(confirm(distribution)).toBeEnabled();

  // The colleague assigns the position that was just checked to another cable.
  await colleague.goto(address);
  const taken = await openEditor(colleague, 'EVS-Positionskonflikt (HK 1)', 'EVS zuweisen');
  await place(taken, 6, '4', '1', 'A');
  await check(taken).click();
  await taken.getByRole('checkbox', { name: /bereits bestätigter/ }).check();
  await confirm(taken).click();
  await expect(taken).toBeHidden();

  await confirm(distribution).click();
  await expect(distribution.getByRole('alert')).toContainText('zwischenzeitlich geändert');
  // A second confirmation checks the new data, in which two tubes would share a position.
  await confirm(distribution).click();
  await expect(distribution.getByRole('alert')).toContainText('EVS 4');
  await expect(confirm(distribution)).toBeDisabled();
  expect(await readPlaces(page, address, 'HK 4')).toEqual([]);

  await expect(tube(distribution, 2).getByLabel('Position')).toHaveValue('B');
  await place(distribution, 1, '4', '2', 'A');
  await check(distribution).click();
  await confirm(distribution).click();
  await expect(distribution).toBeHidden();
  expect(await readPlaces(page, address, 'HK 4')).toEqual(['1: EVS 4, 2 A', '2: EVS 4, 1 B']);
  expect(await readPlaces(page, address, 'HK 1')).toContain('6: EVS 4, 1 A');

  const cable = await openEditor(page, 'Ungültige Kabelmerkmale (VK 401)', 'Kabel prüfen');
  await cable.getByLabel('Länge (m)').fill('92,5');
  await colleague.reload();
  const colored = await openEditor(colleague, 'Ungültige Kabelmerkmale (VK 401)', 'Kabel prüfen');
  await colored.getByLabel('Mikrorohr-Farbe').selectOption('gelb');
  await check(colored).click();
  await confirm(colored).click();
  await expect(colored).toBeHidden();

  await check(cable).click();
  await expect(cable.getByRole('alert')).toContainText('zwischenzeitlich geändert');
  await expect(cable.getByLabel('Mikrorohr-Farbe')).toHaveValue('gelb');
  await expect(cable.getByLabel('Länge (m)')).toHaveValue('92,5');
  await check(cable).click();
  await confirm(cable).click();
  await expect(cable).toBeHidden();
  const { cables } = await readWorkspace(page, address);
  expect(cables.find(({ designation }) => designation === 'VK 401')).toMatchObject({
    ...{ microductColor: 'gelb', designLengthMeters: 92.5 },
  });
});

/** Opens an editor from the card of its task. */
async function openEditor(page: Page, task: string, button: string): Promise<Locator> {
  const card = page.getByRole('article').filter({ has: page.getByRole('heading', { name: task }) });
  await card.getByRole('button', { name: button }).click();
  const editor = page.locator('.import-editor');
  await expect(editor).toBeVisible();
  return editor;
}

const check = (editor: Locator) => editor.getByRole('button', { name: 'Auswirkungen prüfen' });
const confirm = (editor: Locator) => editor.getByRole('button', { name: 'Bestätigen und speichern' });
const tube = (editor: Locator, number: number) =>
  editor.getByRole('group', { name: new RegExp(`^HK-Bd ${number} `) });

async function place(editor: Locator, hkBd: number, evs: string, cassette: string, position: string) {
  const fields = tube(editor, hkBd);
  await fields.getByLabel('EVS').fill(evs);
  await fields.getByLabel('Kassette').selectOption(cassette);
  await fields.getByLabel('Position').selectOption(position);
}

async function readWorkspace(page: Page, address: string) {
  const importId = address.split('/').at(-1);
  const answer = await page.request.get(`/api/project-imports/${importId}/engineering-review`);
  return EngineeringReview.parse(await answer.json()).workspace;
}

/** Lists the positions at which the tubes of a cable are spliced at the POP. */
async function readPlaces(page: Page, address: string, cable: string): Promise<string[]> {
  const { evsByCable } = await readWorkspace(page, address);
  const rows = evsByCable.find(({ cableDesignation }) => cableDesignation === cable)?.rows ?? [];
  return rows.flatMap(({ hkBd, evsNumber, cassetteNumber, positionCode }) =>
    evsNumber === null ? [] : `${hkBd}: EVS ${evsNumber}, ${cassetteNumber} ${positionCode}`,
  );
}
