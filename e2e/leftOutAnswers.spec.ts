import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { leaveOutEmpty } from '../server/leaveOutEmpty.ts';
import { expect, signIn, test } from './fixtures.ts';
import { fillAddress } from './screens.ts';
import { importStep } from './uploadWorkbook.ts';

const answers =
  /\/api\/(project-imports|projects\/[^/]+\/(documents|analyses|import-drafts|import-applications|planning)\b)/;

/** Removes empty members from further answers, since the service may omit them. */
async function leaveOutOfAnswers(page: Page) {
  await page.route(answers, async (route) => {
    const response = await route.fetch();
    const isJson = response.headers()['content-type'] === 'application/json';
    await route.fulfill(isJson ? { response, json: leaveOutEmpty(await response.json()) } : { response });
  });
}

async function expectWholeScreen(page: Page) {
  const main = page.getByRole('main');
  await expect(main).not.toContainText(/undefined|NaN|Invalid Date|\{\{|\[object/);
  for (const heading of await main.getByRole('heading').allTextContents())
    expect(heading).toMatch(/[\p{L}\d]/u);
  await expect(main.getByText('Die Anfrage konnte nicht verarbeitet werden.')).toHaveCount(0);
}

test('an import can be completed although answers omit empty members', {
  tag: '@project-import',
}, async ({ page }) => {
  await signIn(page, 'office');
  await leaveOutOfAnswers(page);
  await page.goto('/projects/import');
  const draft = page.getByRole('listitem').filter({ hasText: 'Faserkonzept Lindenhof.xlsx' });
  await draft.getByRole('button', { name: 'Bearbeitung fortsetzen' }).click();
  await expect(importStep(page, 'Excel-Fehler')).toHaveAttribute('aria-current', 'step');
  await expect(page.getByRole('article').first()).toBeVisible();
  await page.reload();
  await expect(page.getByRole('article').first()).toBeVisible();
  await expectWholeScreen(page);
  for (const name of ['Vorschau', 'Spleißplan', 'Prüfung & Diff']) {
    await importStep(page, name).click();
    await expect(importStep(page, name)).toHaveAttribute('aria-current', 'step');
    await expectWholeScreen(page);
  }
  await page.getByLabel('Ich habe die Warnungen geprüft und verstanden.').check();
  for (const name of ['Weiter', 'Import freigeben (Approve)', 'Projekt erstellen']) {
    await page.getByRole('button', { name, exact: true }).click();
  }
  await expect(page.getByRole('link', { name: 'Projekt öffnen' })).toBeVisible();
  await expectWholeScreen(page);
});

test('documents, their analyses and the open splices are shown although answers omit empty members', {
  tag: '@documents',
}, async ({ page, server }) => {
  const { id, analyses } = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const [run] = analyses.values();
  await signIn(page, 'office');
  await leaveOutOfAnswers(page);
  const document = `/projects/${id}/documents/${run?.documentId}`;
  for (const [address, shown] of [
    [`/projects/${id}/documents`, '.document-row, li'],
    [`${document}?tab=viewer`, '.region-rows li'],
    [`${document}?tab=analysis`, '.review-row'],
    [`${document}?tab=draft`, 'li'],
    [`${document}?tab=versions`, 'li'],
    [`/projects/${id}/planning?tab=Tasks`, '.plan-cards li'],
  ] as const) {
    await page.goto(address);
    await expect(page.getByRole('main').locator(shown).first()).toBeVisible();
    await expectWholeScreen(page);
  }
});

test('a list only skips its malformed record, and says so', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { id } = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  await signIn(page, 'office');
  await page.route(/\/api\/projects\/[^/]+\/schachts/, async (route) => {
    const response = await route.fetch();
    const answer = await response.json();
    await route.fulfill({ response, json: { ...answer, items: [{ id: 'odd' }, ...answer.items] } });
  });
  await page.goto(`/projects/${id}/schachts`);
  const main = page.getByRole('main');
  await expect(main.getByText('S-12').first()).toBeVisible();
  await expect(main.getByText('Hier fehlen Einträge, die sich nicht lesen lassen: 1')).toBeVisible();
  await page.goto('/home');
  await expect(main.getByRole('heading').first()).toBeVisible();
  await expect(main.getByText(/Hier fehlen Einträge/)).toHaveCount(0);
});

const codeNames =
  /^(status|state|mode|code|color|cableColor|origin|type|allocation|role|spliceStatus|physicalType|splicingSource)$/;

/** Replaces all codes in further answers, since the service may be newer than the client. */
async function renameCodes(page: Page) {
  await page.route(/\/api\/(projects|materials)\/(?!.*\/photos)/, async (route) => {
    const response = await route.fetch();
    const answer = JSON.parse(await response.text(), (name, value) =>
      codeNames.test(name) && /^[A-Z_]{2,}$/.test(value) ? 'NEW_CODE' : value,
    );
    await route.fulfill({ response, json: answer });
  });
}

test('the office can open every kind of object although its codes are unknown', {
  tag: '@objects',
}, async ({ page, server }) => {
  await signIn(page, 'office');
  await renameCodes(page);
  for (const [address, shown] of [
    ['./', 'KVz-Schränke'],
    ['./kvz/*/checklist', 'Lindenallee 1'],
    ['./muffen/M1/works', 'VK 1'],
    ['./cables/Altkabel', 'Bd 4'],
    ['./bundles/MRV', 'NEW_CODE'],
    ['./pops/Aue/splice-plan', 'HK 1 Bahnhofstraße'],
    ['/projects/Gartenstadt/technicalChanges?change=first', 'Kabel endet laut Aufmaß in M5'],
  ] as const) {
    await page.goto(fillAddress({ address }, server.store.records));
    await expect(page.getByRole('main')).toContainText(shown);
    await expectWholeScreen(page);
    await expect(page.getByText(/Hier fehlen Einträge/)).toHaveCount(0);
  }
});

test('a crew can read a checklist item with an unknown code, but not check it, online and from the device’s copy', {
  tag: '@field-work',
}, async ({ page, server }) => {
  await renameCodes(page);
  await signIn(page, 'crew1');
  const address = fillAddress({ address: './kvz/*/checklist' }, server.store.records);
  const items = page.getByRole('main').getByRole('checkbox', { name: /Kabelmontage|NEW_CODE/ });
  await page.goto(`${address}?onlineDetails=1`);
  await expect(items.first()).toBeDisabled();
  await page.goto(address);
  await expect(items.first()).toBeDisabled();
});
