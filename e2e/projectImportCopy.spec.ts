/*
 * Imports one workbook twice through the browser and checks the outcome in the records of the
 * running server, which the test can read directly. The second upload lacks its POP, so the user
 * has to complete the POP, confirm what depends on it and choose a new name before a separate
 * project is created. Both rounds end with the same two helpers, acknowledge first and then
 * confirm. The other test signs in without import rights and checks redirects in the browser, then
 * refusals over HTTP.
 */
import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { soundConcept } from '../server/project-imports/samples/soundConcept.ts';
import { writeWorkbook } from '../server/project-imports/writeWorkbook.ts';
import { TestClient } from '../server/TestClient.ts';
import { choose, expect, signIn, test } from './fixtures.ts';
import { importStep, uploadWorkbook } from './uploadWorkbook.ts';

test('a workbook without its POP can be imported as a copy of a project, once despite a gateway error', {
  tag: '@project-import',
}, async ({ page, server }) => {
  test.slow();
  const { store, testControls } = server;
  // This is a function because it must read the store anew after each import. The prefix leaves
  // other projects out but lets "Lindenhof 2" through, so an unwanted second copy would show up as
  // a third entry.
  const names = () =>
    [...store.records.projects.values()]
      .map(({ name }) => name)
      .filter((name) => name.startsWith('Lindenhof'));
  await signIn(page, 'office');

  await page.goto('/projects/import');
  await uploadWorkbook(page, await writeWorkbook(soundConcept, 'de'));
  await importStep(page, 'Prüfung & Diff').click();
  await acknowledge(page);
  await confirm(page);
  await expect(page.getByRole('heading', { name: 'Projekt erfolgreich erstellt' })).toBeVisible();
  expect(names()).toEqual(['Lindenhof']);

  // The same workbook again, but without its POP.
  await button(page, 'Weitere Datei importieren').click();
  await expect(page).toHaveURL(/\/projects\/import$/);
  await uploadWorkbook(page, await writeWorkbook({ ...soundConcept, PoP: [] }, 'de'));
  // HK 1 and VK 202 are the cables that start at the POP, so they are the ones that lose their
  // start when its row is gone.
  await expect(
    page.getByRole('heading', { name: 'Startpunkt der Hauptleitung nicht bestimmt (HK 1, VK 202)' }),
  ).toBeVisible();

  // The server has added a placeholder for the POP. The user names and links it, and confirms its cables and EVS.
  await importStep(page, 'Vorschau').click();
  // The name typed here is used twice more: to pick the node to link three lines below, and as the
  // designation of the copy's POP at the end.
  await page.getByLabel('Bezeichnung', { exact: true }).fill('PoP Lindenhof');
  await page.getByLabel('Adresse', { exact: true }).fill('Bahnhofstraße 1, Musterstadt');
  await button(page, 'Bestätigen').click();
  await choose(page, 'Mit Knoten verknüpfen', 'PoP Lindenhof');
  await button(page, 'Verknüpfung bestätigen').click();
  for (const cable of ['HK 1', 'VK 202']) {
    // The button's name goes on after the colon, so this can't use the exact match of button().
    // The colon still keeps "HK 1" from matching a longer number such as "HK 10".
    await page.getByRole('button', { name: `Kabelverbindung bestätigen: ${cable}:` }).click();
  }
  await page.getByText('EVS-Zuordnungen prüfen: 2').click();
  for (const evs of ['EVS 1', 'EVS 2']) await button(page, `EVS bestätigen: ${evs}`).click();
  // Waits until the last confirmation has taken effect, so that the next step doesn't start with
  // it still pending.
  await expect(button(page, 'EVS bestätigt: EVS 2')).toBeVisible();

  // The import matches the existing project, so the copy needs a different name.
  await importStep(page, 'Prüfung & Diff').click();
  await acknowledge(page);
  // Acknowledging the warnings isn't enough while the import matches an existing project. The
  // button must stay disabled until the copy is chosen and named, and confirm() then relies on it
  // being enabled.
  await expect(button(page, 'Weiter')).toBeDisabled();
  await page.getByLabel('Als eigenes neues Projekt anlegen').check();
  await page.getByLabel('Name des neuen Projekts').fill('Lindenhof 2');
  // The fault is set up just before the second confirmation, so the first import ran without it.
  // The path is a pattern, and its "$" limits it to addresses that end in "/apply".
  testControls.injectFault({ method: 'POST', path: '/apply$', what: { type: 'GATEWAY_ERROR' } });
  await confirm(page);
  // An outer section would match the text as well. Taking the last match leaves a single element,
  // which the assertion needs.
  const result = page.locator('section', { hasText: 'Projekt erfolgreich erstellt' }).last();
  await expect(result).toContainText('Lindenhof 2');
  // One new name proves that the gateway error led neither to a lost project nor to one created
  // twice.
  expect(names()).toEqual(['Lindenhof', 'Lindenhof 2']);

  await page.getByRole('link', { name: 'Projekt öffnen' }).click();
  await expect(page.getByRole('heading', { name: 'Lindenhof 2' })).toBeVisible();
  const copy = findDemoRecord(store.records.projects, 'name', 'Lindenhof 2');
  // A list with exactly one entry also proves that the placeholder was merged with the linked node
  // and didn't remain as a second POP.
  expect([...copy.pops.values()].map(({ designation }) => designation)).toEqual(['PoP Lindenhof']);
});

test('an employee is redirected from imports to the projects, and the server refuses all import requests', {
  tag: '@project-import',
}, async ({ page, server }) => {
  await signIn(page, 'crew1');
  // Takes the id of the first import in the store. The test relies on one being there, because
  // without it the addresses below would contain "undefined".
  const [draft] = server.store.records.imports.keys();
  for (const address of ['/projects/import', `/projects/import/${draft}`]) {
    await page.goto(address);
    // The "$" matters: without it, "/projects/import" would pass as well and a missing redirect
    // would go unnoticed.
    await expect(page).toHaveURL(/\/projects$/);
  }
  // Signs in again outside the browser, because the page's redirect would hide how the server
  // itself answers.
  const crew = await TestClient.signedIn(server.address, 'crew1');
  const requests = `GET /project-imports
GET /project-imports/template/excel
POST /project-imports/excel/preview
POST /project-imports/pdf/preview
GET /project-imports/${draft}
GET /project-imports/${draft}/diff
GET /project-imports/${draft}/source-pdf
POST /project-imports/${draft}/recognition-review
POST /project-imports/${draft}/pop-review
POST /project-imports/${draft}/review
POST /project-imports/${draft}/approve
POST /project-imports/${draft}/apply
GET /project-imports/${draft}/excel-rows?sheet=Cables
GET /project-imports/${draft}/excel-export
POST /project-imports/${draft}/excel-correction
POST /project-imports/${draft}/excel-corrections/batch
POST /project-imports/${draft}/excel-added-row
POST /project-imports/${draft}/excel-added-row/remove
GET /project-imports/${draft}/conflicts
POST /project-imports/${draft}/resolve-conflict
GET /project-imports/${draft}/history
GET /project-imports/${draft}/engineering-review
POST /project-imports/${draft}/engineering-review/action
POST /project-imports/${draft}/engineering-review/undo
POST /project-imports/${draft}/engineering-review/suggest-evs
POST /project-imports/${draft}/cancel
DELETE /project-imports/${draft}`.split('\n');
  for (const request of requests) {
    const [method = '', path = ''] = request.split(' ');
    // The empty body fits none of the actions in particular. The refusal is expected to depend on
    // the role alone, whatever is sent.
    const { status, body } = await crew.send(method, path, method === 'GET' ? undefined : {});
    // The request is part of both sides so that a failure names the route that answered
    // differently.
    expect([request, status, body.code]).toEqual([request, 403, 'FORBIDDEN']);
  }
});

function button(page: Page, name: string) {
  return page.getByRole('button', { name, exact: true });
}

async function acknowledge(page: Page): Promise<void> {
  await page.getByLabel('Ich habe die Warnungen geprüft und verstanden.').check();
}

/**
 * Waits for no result of its own. The caller has to check for the success message before it reads
 * the store.
 */
async function confirm(page: Page): Promise<void> {
  await button(page, 'Weiter').click();
  await button(page, 'Import freigeben (Approve)').click();
  await button(page, 'Projekt erstellen').click();
}
