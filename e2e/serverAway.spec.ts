import type { Page } from '@playwright/test';
import { expect, signIn, test } from './fixtures.ts';
import { letPass } from './letPass.ts';

test.use({ serviceWorkers: 'allow' });

const everything = { path: '', times: 1000 } as const;

test('a half-filled form keeps its input while the server is unreachable or the device offline', {
  tag: '@app',
}, async ({ page, context, server }) => {
  await page.clock.install();
  await signIn(page, 'newcomer');
  const field = page.getByTestId('pw-new');
  await field.fill('half a pass');

  server.testControls.injectFault({ path: '^/auth/me$', what: { type: 'REFUSE', status: 503 }, times: 1000 });
  await letPass(page, 61_000);
  await expect(field).toBeHidden();
  await expect(page.getByRole('button', { name: 'Abmelden' })).toBeVisible();
  server.testControls.calm();
  await expect(field).toBeVisible({ timeout: 30_000 });
  await expect(field).toHaveValue('half a pass');
  await expect(field).toBeFocused();

  await context.setOffline(true);
  await expect(field).toBeHidden();
  await context.setOffline(false);
  await expect(field).toHaveValue('half a pass');
});

test('a half-filled registration keeps its input through session checks and an unreachable server', {
  tag: '@app',
}, async ({ page, server }) => {
  await page.clock.install();
  await page.goto('/');
  await page.getByTestId('auth-tab-register').click();
  await page.getByTestId('register-company-name').fill('Tiefbau');

  for (let poll = 0; poll < 3; poll += 1) {
    const answer = page.waitForResponse('**/auth/me');
    await letPass(page, 61_000);
    await answer;
  }
  server.testControls.injectFault({ path: '^/auth/me$', what: { type: 'REFUSE', status: 503 }, times: 1000 });
  await letPass(page, 61_000);
  await expect(page.getByText('kein gültiger lokaler Zugang')).toBeVisible();
  server.testControls.calm();
  await page.getByRole('button', { name: 'Erneut versuchen' }).click();
  await expect(page.getByTestId('register-company-name')).toHaveValue('Tiefbau');
});

test('a crew can access its stored projects when a hotspot’s login page answers all requests', {
  tag: '@app',
}, async ({ page, server }) => {
  await openPreparedDevice(page);
  server.testControls.injectFault({ ...everything, what: { type: 'PRETEND', body: 'HTML' } });
  await page.route(/^(?!.*\/api\/)/, (route) =>
    route.request().isNavigationRequest()
      ? route.fulfill({ body: '<p>Welcome!', contentType: 'text/html' })
      : route.continue(),
  );

  await page.goto('/projects');
  await expect(page.getByRole('link', { name: /Auenviertel/ })).toBeVisible();
  await expect(page.getByText(/^Offline verfügbar/)).toBeVisible();
});

test('a phone with a signal but no data shows its stored projects after a few seconds', {
  tag: '@app',
}, async ({ page, server }) => {
  await openPreparedDevice(page);
  server.testControls.injectFault({ ...everything, what: { type: 'NEVER_ANSWER' } });
  await page.addInitScript(() => {
    new MutationObserver(() => {
      if (document.body.textContent.includes('kein gültiger lokaler Zugang')) window.name = 'turned away';
    }).observe(document, { childList: true, subtree: true });
  });

  await page.goto('/projects');
  await expect(page.getByRole('link', { name: /Auenviertel/ })).toBeVisible({ timeout: 20_000 });
  // The message must not even appear for a moment while the vault opens.
  expect(await page.evaluate(() => window.name)).toBe('');
});

test('a list that the server never sent is requested again when the server is back', { tag: '@app' }, async ({
  page,
  server,
}) => {
  await page.clock.install();
  await openPreparedDevice(page);
  server.testControls.injectFault({ path: '^/projects', what: { type: 'NEVER_ANSWER' }, times: 1000 });
  await page.goto('/projects');
  await expect(page.getByText('Wird geladen')).toBeVisible();

  server.testControls.injectFault({ path: '^/auth/me$', what: { type: 'REFUSE', status: 503 }, times: 1000 });
  await letPass(page, 61_000);
  await expect(page.getByText(/^Offline verfügbar/)).toBeVisible();
  server.testControls.calm();
  await expect(async () => {
    await letPass(page, 10_000);
    await expect(page.getByRole('link', { name: /Auenviertel/ })).toBeVisible({ timeout: 2_000 });
    await expect(page.getByText(/^Offline verfügbar/)).toBeHidden({ timeout: 100 });
  }).toPass();
});

test('lists show the device’s data while the server is unreachable, and the server’s data once it is back', {
  tag: '@app',
}, async ({ page, server }) => {
  await openPreparedDevice(page);
  const local = page.getByText(/^Offline verfügbar/);
  const task = page.getByRole('link', { name: /KVz 1/ }).first();
  const silences = [
    { type: 'HANG_UP' },
    { type: 'NEVER_ANSWER' },
    { type: 'PRETEND', body: 'HTML' },
  ] as const;
  for (const what of silences) {
    await page.getByRole('link', { name: 'Start', exact: true }).click();
    server.testControls.injectFault({ ...everything, what });
    await page.getByRole('link', { name: 'Meine Aufgaben' }).last().click();
    await expect(local).toBeVisible({ timeout: 8_000 });
    await expect(task).toBeVisible();
    await expect(page.getByRole('alert')).toBeHidden();
    await expect(page.getByTestId('nav-connection-status')).toContainText('Offline');

    server.testControls.calm();
    await expect(local).toBeHidden({ timeout: 30_000 });
    await expect(task).toBeVisible();
    // Clears the list from memory for the next round. Reloading this page instead would fetch the list again
    // immediately.
    await page.goto('/home');
  }
});

test('a read and a write time out when their answers stall, and the write is stored once', {
  tag: '@app',
}, async ({ page, server }) => {
  await page.clock.install();
  await signIn(page, 'office');
  server.testControls.injectFault({ path: '^/materials', what: { type: 'STALL' } });
  await page.goto('/materials');
  const drums = page.getByRole('listitem').filter({ hasText: 'Rest:' });
  await letPass(page, 30_000);
  await expect(drums.first()).toBeVisible();

  server.testControls.injectFault({ method: 'POST', path: '^/materials/drums$', what: { type: 'STALL' } });
  await page.getByRole('button', { name: 'Kabeltrommel hinzufügen' }).click();
  await page.getByLabel('Trommel-Nr.').fill('DR-288-77');
  await page.getByLabel('Anfangslänge (m)').fill('1200');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await letPass(page, 30_000);
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  await expect(drums.filter({ hasText: 'DR-288-77' })).toHaveCount(1);
});

test('no session check is sent before the server’s rate limit has expired', { tag: '@app' }, async ({
  page,
  server,
}) => {
  await page.clock.install();
  await openPreparedDevice(page);
  server.testControls.injectFault({
    path: '^/auth/me$',
    what: { type: 'REFUSE', status: 429, code: 'RATE_LIMITED', retryAfter: 300 },
    times: 1000,
  });
  const questions: string[] = [];
  await letPass(page, 61_000);
  await expect(page.getByText('Zu viele Anfragen')).toBeVisible();
  server.testControls.calm();

  page.on('request', (request) => request.url().endsWith('/auth/me') && questions.push(request.url()));
  await letPass(page, 100_000);
  // The user returns to the window.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })));
  await letPass(page, 100_000);
  expect(questions).toEqual([]);
  await letPass(page, 101_000);
  await expect(page.getByText('Zu viele Anfragen')).toBeHidden();
});

test('a device without offline access reports the server’s rate limit, then shows the sign-in form', {
  tag: '@app',
}, async ({ page, server }) => {
  await page.clock.install();
  server.testControls.injectFault({
    path: '^/auth/me$',
    what: { type: 'REFUSE', status: 429, code: 'RATE_LIMITED', retryAfter: 300 },
  });
  await page.goto('/');
  await expect(page.getByText('Zu viele Anfragen')).toBeVisible();
  await letPass(page, 301_000);
  await expect(page.getByTestId('login-input')).toBeVisible();
});

/** Signs in and waits until the device is prepared for offline use. */
async function openPreparedDevice(page: Page) {
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
}
