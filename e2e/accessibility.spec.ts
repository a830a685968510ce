import type { Page } from '@playwright/test';
import axe from 'axe-core';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { findEqualFields } from './findEqualFields.ts';
import { signIn } from './fixtures.ts';
import { fillAddress, screens } from './screens.ts';
import { expect, test } from './screenTest.ts';

// Traces would become huge, since they would record all nodes that an audit returns.
test.use({ trace: 'off' });

for (const module of new Set(screens.map((screen) => screen.module))) {
  test(`the screens of ${module} pass the accessibility audit`, { tag: `@${module}` }, async ({ site }) => {
    test.setTimeout(300_000);
    for (const screen of screens.filter((candidate) => candidate.module === module)) {
      const opened = await site.openWhole(screen, 'WALK');
      await check(await site.enter(screen.login), `${screen.login} at ${screen.address}`);
      opened.leave();
    }
  });
}

test('sign-in, registration and the temporary password pass the accessibility audit', {
  tag: '@app',
}, async ({ page }) => {
  await page.goto('/');
  await check(page, 'start');
  await page.getByTestId('login-submit').click();
  await expect(page.getByRole('alert')).toBeVisible();
  await check(page, 'refused sign-in');
  await page.getByTestId('auth-tab-register').click();
  await check(page, 'registration');
  await signIn(page, 'newcomer');
  await expect(page.getByTestId('password-form-panel')).toBeVisible();
  await check(page, 'temporary password');
});

test('the first Tab stop is a link that skips the navigation', { tag: '@app' }, async ({ page }) => {
  await signIn(page, 'crew1');
  await page.reload();
  await page.getByRole('heading', { name: 'Start' }).waitFor();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('link', { name: 'Zum Inhalt' })).toBeFocused();
  await page.keyboard.press('Enter');
  await page.keyboard.press('Tab');
  await expect(page.getByRole('main').getByRole('link').first()).toBeFocused();
  expect(new URL(page.url()).hash).toBe('');
});

test('the edit dialog passes the accessibility audit', { tag: '@objects' }, async ({ page, server }) => {
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: './bundles/MRV' }, server.store.records));
  await press('Fehler melden');
  await check(page, 'report');
  await press('Abbrechen');
  await press('Änderungsverlauf');
  await page.getByText('Rohrverband angelegt').waitFor();
  await check(page, 'history');
  await press('Schließen');
  await press('Bearbeiten');
  await page.getByLabel('Bezeichnung').waitFor();
  await check(page, 'master data');
  await press('Technische Daten korrigieren');
  await page.getByLabel('Rohranzahl').fill('41');
  await press('Änderungen prüfen');
  await check(page, 'incomplete correction');
  await page.getByLabel('Rohranzahl').fill('39');
  await page.getByLabel('Grund der Korrektur').fill('Verzählt');
  await press('Änderungen prüfen');
  await page.getByText('40 → 39').waitFor();
  await check(page, 'review');
});

test('the bars of a phone never cover the focused element', { tag: '@objects' }, async ({ page, server }) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: './muffen/M1/comments' }, server.store.records));
  await page.getByRole('button', { name: 'Löschen' }).first().waitFor();
  // Down to the last element and back, so that each one is scrolled into view from below and from above.
  for (const key of [...Array(30).fill('Tab'), ...Array(30).fill('Shift+Tab')]) {
    await page.keyboard.press(key);
    expect(await page.evaluate(findCovering)).toBeUndefined();
  }
});

test('the stock passes the accessibility audit', { tag: '@admin' }, async ({ page }) => {
  await signIn(page, 'office');
  await page.goto('/materials');
  await page.getByRole('listitem').filter({ hasText: 'DR-96-01' }).locator('summary').click();
  await page.getByRole('button', { name: 'Kabeltrommel hinzufügen' }).click();
  await check(page, 'drum and form');
  await page.getByRole('tab', { name: 'Kassetten' }).click();
  await page.getByRole('button', { name: 'Kassetteneingang hinzufügen' }).click();
  await check(page, 'cassettes');
});

const withEqualRows = [
  './cables/Altkabel',
  './kvz/*/cables',
  './muffen/M1/works',
  './muffen/M1/splice-map?onlineDetails=1',
  './pops/Aue/evs/1',
  './pops/Aue/splice-plan',
  './kvz/*/allocate/M1/VK',
];
test('a screen reader tells the fields of cable ends, splices and directions apart', {
  tag: '@objects',
}, async ({ site }) => {
  const page = await site.enter('office');
  for (const screen of screens) {
    if (screen.login !== 'office' || !withEqualRows.includes(screen.address)) continue;
    const opened = await site.openWhole(screen, 'WALK');
    await page.evaluate(() => {
      for (const fold of document.querySelectorAll('details')) fold.open = true;
    });
    await opened.letPass(1000);
    expect(await findEqualFields(page.locator('main')), screen.address).toEqual([]);
  }
});

test('a screen reader finds the labels of a splice’s checkboxes only in their names', {
  tag: '@splice-plans',
}, async ({ page, server }) => {
  await signIn(page, 'office');
  for (const [address, name] of [
    ['./muffen/M1/splice-map?onlineDetails=1', 'Spleißung ausgeführt'],
    ['/projects/Birkenpark/pops/draft/splice-plan?plan=draft', 'KVz-Vorbereitung'],
  ] as const) {
    await page.goto(fillAddress({ address }, server.store.records));
    const details = page.getByRole('button', { name: /^Details anzeigen/ });
    await details.first().click();
    const label = page.locator('label', { has: page.getByRole('checkbox', { name }) });
    expect(await label.first().ariaSnapshot()).toMatch(/^- '?checkbox ".+: .+".*$/);
  }
});

test('the steps of splicing at a POP pass the accessibility audit', { tag: '@field-work' }, async ({
  page,
  server,
}) => {
  await signIn(page, 'crew1');
  await page.goto(fillAddress({ address: './pops/Aue/splice-plan' }, server.store.records));
  await page.getByRole('button', { name: /^EVS 1/ }).click();
  await check(page, 'EVS');
  await page.getByRole('button', { name: /HK-Bd 3/ }).click();
  await check(page, 'splice');
  await page.getByRole('button', { name: 'Ausführung lokal erfassen' }).click();
  await check(page, 'confirmation');
});

test('the placement of a cable at a POP passes the accessibility audit', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const address = '/projects/Birkenpark/splice-planning/popEvs/P2';
  await signIn(page, 'office');
  await page.goto(fillAddress({ address }, server.store.records));
  await page.getByLabel('Physisches Kabel').selectOption({ index: 1 });
  await page.getByRole('button', { name: 'Weiter — EVS auswählen' }).click();
  await check(page, 'everything in reserve');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  await page.getByRole('checkbox', { name: 'Bd 1' }).check();
  await check(page, 'tubes');
  await page.getByRole('button', { name: 'Weiter — EVS auswählen' }).click();
  await page.getByRole('checkbox', { name: 'EVS 5' }).check();
  await check(page, 'splice units');
  await page.getByRole('button', { name: 'Zuordnung prüfen' }).click();
  await page.getByRole('button', { name: 'Zuordnung HK-Bd 1 ändern' }).click();
  await page.getByLabel('Freie Position').waitFor();
  await check(page, 'placement');
});

test('the steps of planning a closure pass the accessibility audit', { tag: '@network-planning' }, async ({
  page,
  server,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const address = '/projects/Birkenpark/splice-planning/muffen/draft';
  await signIn(page, 'office');
  await page.goto(fillAddress({ address }, server.store.records));
  await page.getByRole('button', { name: /KVz 103/ }).click();
  await press('Aktive Bd des KVz auswählen');
  await page.getByRole('checkbox', { name: 'Bd 1' }).check();
  await check(page, 'active Bd');
  await press('Speichern');
  await page.getByRole('checkbox', { name: 'HK-Bd 2' }).check();
  await check(page, 'HK-Bd');
  await press('Ausgewählte zuordnen');
  await check(page, 'proposal');
  await press('Zuordnungen übernehmen');
  await check(page, 'pair');
  await press('Als Reserve markieren');
  await press('Alle verbleibenden Gruppen auswählen');
  await check(page, 'reserves');
});

test('the steps of importing a document pass the accessibility audit', { tag: '@documents' }, async ({
  page,
  server,
}) => {
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  await signIn(page, 'office');
  const address = '/projects/Birkenpark/documents/C?tab=import';
  await page.goto(fillAddress({ address }, server.store.records));
  await press('Dokument öffnen');
  await press(/^Schacht · /);
  await page.getByLabel('Adresse').waitFor();
  await check(page, 'object');
  await press('Verbindungen prüfen');
  await press(/^Kabel · /);
  await page.getByLabel('Faserzahl').waitFor();
  await check(page, 'cable');
  await press('Vorhandenes Projektobjekt');
  await press('Geprüften Vorschlag bestätigen');
  await page.getByRole('alert').waitFor();
  await check(page, 'incomplete cable');
});

test('the steps from a workbook to a project pass the accessibility audit', {
  tag: '@project-import',
}, async ({ page, server }) => {
  const goTo = (step: string) =>
    page
      .getByRole('navigation', { name: 'Schritte des Imports' })
      .getByRole('button', { name: step })
      .click();
  const open = (file: string) =>
    page.goto(fillAddress({ address: `/projects/import/${file}` }, server.store.records));
  const checkTabs = async (names: readonly string[]) => {
    for (const name of names) {
      await page.getByRole('tab', { name }).click();
      await check(page, name);
    }
  };
  await signIn(page, 'office');
  await open('Kastanienhof');
  await goTo('Vorschau');
  await page.getByText('EVS-Zuordnungen prüfen').click();
  await checkTabs(['KVz', 'Schächte / Muffen', 'PoP / EVS', 'Kabel']);
  await goTo('Prüfung');
  await page.getByText('Blockierende Fehler').waitFor();
  await check(page, 'errors and warnings');
  await open('Lindenhof');
  await goTo('Spleißplan');
  await checkTabs(['Muffe', 'PoP', 'EVS', 'KVz']);
});

test('the editors of an imported network pass the accessibility audit', { tag: '@project-import' }, async ({
  page,
  server,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).first().click();
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: '/projects/import/Ulmenhof' }, server.store.records));
  for (const editor of ['PoP / MFG festlegen', 'Kabel prüfen', 'Spleiße prüfen', 'Reserven prüfen']) {
    await press(editor);
    await page.locator('.import-editor').waitFor();
    await check(page, editor);
    await press('Schließen');
  }
  await press('EVS zuweisen');
  await page.getByText('Vorhandene EVS').click();
  await check(page, 'EVS');
  await press('Verteilung vorschlagen (Entwurf)');
  await press('Auswirkungen prüfen');
  await page.getByText('Was sich ändert').waitFor();
  await check(page, 'impact');
});

test('the row editors of a faulty workbook pass the accessibility audit', { tag: '@project-import' }, async ({
  page,
  server,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).first().click();
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: '/projects/import/Ulmenhof' }, server.store.records));
  await page.getByText('Technische Diagnose').click();
  await press('Zeile öffnen');
  await page.getByLabel('Neuer Wert').waitFor();
  await check(page, 'issues and a cell');
  await press('Fehlende Zeile hinzufügen');
  await page.getByLabel('Grund für das Hinzufügen').waitFor();
  await check(page, 'new row');
});

test('the creation of an imported project passes the accessibility audit', {
  tag: '@project-import',
}, async ({ page, server }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: '/projects/import/Lindenhof' }, server.store.records));
  await press('Prüfung & Diff');
  await page.getByLabel('Ich habe die Warnungen geprüft und verstanden.').check();
  await press('Weiter');
  await check(page, 'approval');
  await press('Import freigeben (Approve)');
  await page.getByText('Freigegeben').waitFor();
  await check(page, 'creation');
  await press('Projekt erstellen');
  await page.getByText('Projekt erfolgreich erstellt').waitFor();
  await check(page, 'result');
});

test('the engineering review of a workbook passes the accessibility audit', {
  tag: '@project-import',
}, async ({ page, server }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: '/projects/import/Ulmenhof' }, server.store.records));
  for (const editor of [
    'PoP / MFG festlegen',
    'Kabel prüfen',
    'EVS zuweisen',
    'Spleiß in der Muffe zuweisen',
  ]) {
    await button(editor).first().click();
    await check(page, editor);
  }
  await button('Schließen').click();
  await button('Zurückstellen').first().click();
  await button('Wie in Datei bestätigen (CONFIRMED)').first().click();
  await page.getByRole('heading', { name: 'Was sich ändert' }).waitFor();
  await check(page, 'fix and deferral');
  await page.getByRole('tab', { name: 'Objekte' }).click();
  await page.getByRole('button', { name: 'KVz 402' }).click();
  await check(page, 'objects');
  for (const tab of ['Reserven', 'Änderungsverlauf']) {
    await page.getByRole('tab', { name: tab }).click();
    await check(page, tab);
  }
});

test('the review of an imported plan passes the accessibility audit', { tag: '@project-import' }, async ({
  page,
  server,
}) => {
  const finding = page.getByRole('article').filter({ hasText: 'KVz 711' }).first();
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: '/projects/import/Erlenhof' }, server.store.records));
  await finding.getByRole('button', { name: 'Manuell korrigieren' }).click();
  await page.getByLabel('Anzahl aktiver Module').fill('');
  await check(page, 'correction');
  await finding.getByRole('button', { name: 'Im PDF anzeigen' }).click();
  await page.getByRole('img', { name: 'KVz 711' }).waitFor();
  await check(page, 'PDF');
});

test('the node inspector of the topology passes the accessibility audit', { tag: '@views' }, async ({
  page,
  server,
}) => {
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: './topology' }, server.store.records));
  await page.getByRole('searchbox').fill('S1 · M1');
  await page
    .getByRole('button', { name: /^S1 · M1/ })
    .first()
    .click();
  const tabs = page.getByRole('region', { name: 'Knoteninspektor' }).getByRole('tab');
  for (const tab of ['Übersicht', 'EVS-Raster (3×24)', 'Checkliste', 'Kabel']) {
    await tabs.filter({ hasText: tab }).click();
    await check(page, tab);
  }
  await page.getByRole('button', { name: 'Ebenen' }).click();
  await check(page, 'layers');
});

test('the home screen passes the accessibility audit without a network', { tag: '@app' }, async ({
  page,
  context,
}) => {
  await signIn(page, 'crew1');
  await expect(page.getByText('Auenviertel')).toBeVisible();
  await context.setOffline(true);
  await expect(page.getByText(/^Offline verfügbar/)).toBeVisible();
  await check(page, 'offline');
});

test('a crew can sign in and open a project by keyboard alone', { tag: '@app' }, async ({ page }) => {
  await page.goto('/');
  await tabTo(page, 'Login');
  await page.keyboard.type('crew1');
  await page.keyboard.press('Tab');
  await page.keyboard.type(demoPassword);
  await page.keyboard.press('Enter');
  await page.waitForURL('**/home');

  await tabTo(page, /^\d*\s*Projekte/);
  await page.keyboard.press('Enter');
  await page.waitForURL('**/projects');
  await tabTo(page, /Auenviertel/);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: 'Auenviertel' })).toBeVisible();
});

declare global {
  interface Window {
    /** Exists once the source of axe has been run in the page. */
    readonly axe: typeof axe;
  }
}

/**
 * Audits the desktop and the phone layout. The dark appearance only differs in its colours, so only its contrast is
 * checked.
 */
async function check(page: Page, place: string) {
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
  // A dialog that is still fading in would fail the contrast check.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  for (const width of [1440, 390]) {
    await page.setViewportSize({ width, height: 900 });
    // Elements that are only shown at this width appear in the next frame. A plan may also be loaded or redrawn,
    // which shows a loading indicator for a moment.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    await expect(page.locator('main :is([aria-busy=true], .loading)')).toHaveCount(0);
    for (const appearance of ['dark', 'light']) {
      await page.evaluate((chosen) => {
        document.documentElement.dataset.theme = chosen;
      }, appearance);
      const found = await page.evaluate(async (onlyColours) => {
        const rules = onlyColours ? { runOnly: ['color-contrast'] } : {};
        // Elements that a selection has faded out needn't be readable.
        const context = { exclude: ['.faint'] };
        const { violations } = await window.axe.run(context, { ...rules, resultTypes: ['violations'] });
        return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
      }, appearance === 'dark');
      expect(found, `${place}, ${appearance} at ${width} px`).toEqual([]);
    }
  }
}

/** Presses Tab until an element with this name has the focus. */
async function tabTo(page: Page, name: string | RegExp) {
  const wanted = page.getByRole('link', { name }).or(page.getByLabel(name)).and(page.locator(':focus'));
  for (let step = 0; step < 60; step += 1) {
    await page.keyboard.press('Tab');
    if ((await wanted.count()) > 0) return;
  }
  throw new Error(`No way to ${name} by keyboard`);
}

/** Runs in the page. Describes the focused element if a bar covers it. */
function findCovering(): string | undefined {
  const focused = document.activeElement;
  if (!focused?.closest('main')) return undefined;
  const { top, bottom } = focused.getBoundingClientRect();
  const foot = document.querySelector('.v-bottom-nav')?.getBoundingClientRect().top ?? 0;
  const head = document.querySelector('.nrv-sticky-nav')?.getBoundingClientRect().bottom ?? 0;
  return top < head || bottom > foot ? `${focused.outerHTML}: ${top} to ${bottom}` : undefined;
}
