import { demoPassword } from '../server/demo/demoPassword.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { loseSession } from './changeUser.ts';
import { expect, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

const sessionLoss = 'Ihre Sitzung ist abgelaufen.';

test('a company registers, and its administrator is signed in immediately', { tag: '@app' }, async ({
  page,
}) => {
  await page.goto('/');
  await page.getByTestId('auth-tab-register').click();
  await page.getByTestId('register-company-name').fill('Tiefbau Süd GmbH');
  await page.getByTestId('register-login').fill(' Sued.Office ');
  await page.getByTestId('register-email').fill('office@sued.example');
  await page.getByTestId('register-password').fill('twelve letters');
  await page.getByTestId('register-confirm-password').fill('twelve litters');
  await page.getByTestId('register-submit').click();
  await expect(page.getByText('Die Passwörter stimmen nicht überein')).toBeVisible();

  await page.getByTestId('register-confirm-password').fill('twelve letters');
  await page.getByTestId('register-submit').click();
  await page.waitForURL('**/home');
  await expect(page.getByText('Administrator', { exact: true }).first()).toBeVisible();
  await expect(page.getByText('Keine Einträge')).toBeVisible();
});

test('a company is registered once despite a lost answer, and its administrator is signed in', {
  tag: '@app',
}, async ({ page, server }) => {
  const { companies } = server.store.records;
  const before = companies.size;
  await page.goto('/');
  await page.getByTestId('auth-tab-register').click();
  await page.getByTestId('register-company-name').fill('Tiefbau Süd GmbH');
  await page.getByTestId('register-login').fill('sued.office');
  await page.getByTestId('register-email').fill('office@sued.example');
  await page.getByTestId('register-password').fill('twelve letters');
  await page.getByTestId('register-confirm-password').fill('twelve letters');
  server.testControls.injectFault({ path: '/register-company$', what: { type: 'LOSE_ANSWER' } });
  await page.getByTestId('register-submit').click();
  await page.waitForURL('**/home');
  expect(companies.size).toBe(before + 1);
});

test('a user who has signed out only gets back in by signing in', { tag: '@app' }, async ({
  page,
  context,
}) => {
  await signIn(page, 'crew1');
  await page.getByRole('link', { name: 'Meine Aufgaben' }).last().click();
  await page.getByRole('button', { name: 'Abmelden' }).click();
  await expect(page.getByTestId('login-input')).toBeVisible();

  await page.goBack();
  await expect(page.getByTestId('login-input')).toBeVisible();
  await page.reload();
  await expect(page.getByTestId('login-input')).toBeVisible();
  await context.setOffline(true);
  await expect(page.getByText('kein gültiger lokaler Zugang')).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByTestId('login-input')).toBeVisible();
  await expect(page.getByText(sessionLoss)).toHaveCount(0);
  await signIn(page, 'crew1');
});

test('a user whose session has expired is told so, even after a reload', {
  tag: '@app',
}, async ({ page, server }) => {
  await signIn(page, 'crew1');
  await loseSession({ server }, page, 'crew1');
  await expect(page.getByText(sessionLoss)).toBeVisible();
  await signIn(page, 'crew1');
  server.testControls.endSession('crew1');
  await page.reload();
  await expect(page.getByText(sessionLoss)).toBeVisible();
});

test('a crew whose session has expired works without a network, and finds its half-typed sign-in afterwards', {
  tag: '@app',
}, async ({ page, context, server }) => {
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  server.testControls.endSession('crew1');
  await page.reload();
  await expect(page.getByText(sessionLoss)).toBeVisible();
  const login = page.getByTestId('login-input');
  const password = page.getByTestId('password-input');
  await login.fill('crew1');
  await password.fill('half a pass');

  await context.setOffline(true);
  await page.getByRole('link', { name: 'Auenviertel' }).click();
  await expect(page.getByRole('heading', { name: 'Auenviertel' })).toBeVisible();
  await context.setOffline(false);
  await expect(login).toHaveValue('crew1');
  await expect(password).toHaveValue('half a pass');

  // Whoever signs out lets nobody back in, and leaves no password behind.
  await context.setOffline(true);
  await page.getByRole('button', { name: 'Abmelden' }).click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect(page.getByText('kein gültiger lokaler Zugang')).toBeVisible();
  await context.setOffline(false);
  await expect(login).toHaveValue('');
  await expect(password).toHaveValue('');
});

test('a sign-in doesn’t have to wait for the answer to an earlier session check', { tag: '@app' }, async ({
  page,
  server,
}) => {
  await page.goto('/');
  await page.getByTestId('login-input').fill('crew1');
  await page.getByTestId('password-input').fill(demoPassword);
  let isAnswered = false;
  page.on('response', (response) => {
    isAnswered ||= response.status() === 401;
  });
  server.testControls.injectFault({ path: '^/auth/me$', what: { type: 'DELAY', milliseconds: 10_000 } });
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await page.getByTestId('login-submit').click();
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible();
  expect(isAnswered).toBe(false);
});

test('a user who continues after the session has expired is asked to sign in, and loses nothing', {
  tag: '@app',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/checklist`);
  const item = page.getByRole('checkbox', { name: 'Rohrmontage' });
  await expect(item).toBeVisible();
  server.testControls.endSession('crew1');
  await item.click();
  await expect(page.getByText(sessionLoss)).toBeVisible();
  await signIn(page, 'crew1');
  await expect.poll(() => kvz.checklist.find(({ code }) => code === 'PIPES')?.completed).toBe(true);

  // The screen of the device's stored data links to a separate sign-in form, which leads back to it.
  await page.goto(`/offline?project=${project.id}&object=${kvz.id}`);
  const comment = page.locator('textarea');
  await comment.fill('Der Deckel kle');
  server.testControls.endSession('crew1');
  await page.getByRole('checkbox').first().click();
  await page.getByRole('link', { name: 'Anmelden' }).click();
  await page.getByTestId('login-input').fill('crew1');
  await page.getByTestId('password-input').fill(demoPassword);
  await page.getByTestId('login-submit').click();
  await expect(comment).toHaveValue('Der Deckel kle');
});

test('a crew goes on working after the service or a gateway has refused its valid session once', {
  tag: '@app',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
  await signIn(page, 'crew1');
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/checklist`);
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.locator('input[type=file]').first().setInputFiles('server/demo/photos/cabinet.jpg');
  const comment = page.getByRole('textbox', { name: 'Kommentar' });
  await comment.fill('Der Deckel kle');
  for (const [name, item, path, code] of [
    ['Rohrmontage', 'PIPES', '^/auth/me$', 'UNAUTHORIZED'],
    ['Kabelmontage', 'CABLE', '^/auth/me$', undefined],
    ['Gasstop-Montage', 'GAS_STOPS', '/offline/batch$', undefined],
  ] as const) {
    server.testControls.injectFault({ path, what: { type: 'REFUSE', status: 401, code } });
    await page.getByRole('checkbox', { name }).click();
    await expect.poll(() => kvz.checklist.find((entry) => entry.code === item)?.completed).toBe(true);
  }
  await expect(comment).toHaveValue('Der Deckel kle');
  await expect(page.getByRole('figure')).toBeVisible();
});

test('a sign-in, a sign-out and an expired session apply to other windows immediately', {
  tag: '@app',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  const other = await context.newPage();
  await other.goto(`/projects/${project.id}/kvz/${kvz.id}/comments`);
  const comment = other.getByRole('textbox', { name: 'Kommentar hinzufügen' });
  await comment.fill('Der Deckel kle');

  server.testControls.endSession('crew1');
  await page.getByRole('link', { name: 'Meine Aufgaben' }).last().click();
  await expect(page.getByTestId('login-input')).toBeVisible();
  await expect(other.getByText(sessionLoss)).toBeVisible();
  await signIn(page, 'crew1');
  await expect(comment).toHaveValue('Der Deckel kle');
  await comment.fill('');
  await other.goto('/home');
  await expect(other.getByText('Auenviertel').first()).toBeVisible();

  await page.getByRole('button', { name: 'Abmelden' }).click();
  await expect(other.getByTestId('login-input')).toBeVisible();
  await other.reload();
  await other.getByTestId('auth-tab-register').click();
  await other.getByTestId('auth-tab-login').click();
  await expect(other.getByText(sessionLoss)).toHaveCount(0);
  await signIn(page, 'other');
  await expect(other.getByText('Leuchtturmweg').first()).toBeVisible();
  await expect(other.getByText('Auenviertel')).toHaveCount(0);
});

test.describe(() => {
  // A test can only hold back scripts that don't come from the service worker.
  test.use({ serviceWorkers: 'block' });

  test('a sign-in while another window is loading applies there, too', { tag: '@app' }, async ({
    page,
    context,
  }) => {
    await signIn(page, 'crew1');
    const loading = await context.newPage();
    let letThrough = () => {};
    const isLetThrough = new Promise<void>((resolve) => {
      letThrough = resolve;
    });
    await loading.route('**/assets/start-*.js', async (route) => {
      await isLetThrough;
      await route.continue();
    });
    // The session is requested before the scripts that need it are loaded.
    const firstAnswer = loading.waitForResponse('**/api/auth/me');
    await loading.goto('/home', { waitUntil: 'commit' });
    await firstAnswer;
    await page.getByRole('button', { name: 'Abmelden' }).click();
    await expect(page.getByTestId('login-input')).toBeVisible();
    await signIn(page, 'other');
    letThrough();
    await expect(loading.getByText('Leuchtturmweg').first()).toBeVisible();
    await expect(loading.getByText('Auenviertel')).toHaveCount(0);
  });
});

test('a temporary password must be changed before anything else', { tag: '@app' }, async ({ page }) => {
  await signIn(page, 'newcomer');
  for (const path of ['/home', '/projects', '/admin']) {
    await page.goto(path);
    await expect(page.getByTestId('password-form-panel')).toBeVisible();
  }
  await page.getByTestId('pw-current').fill(demoPassword);
  await page.getByTestId('pw-new').fill('my own new secret');
  await page.getByTestId('pw-confirm').fill('my own new secret');
  await page.getByTestId('pw-submit').click();

  await expect(page.getByTestId('password-form-panel')).toBeHidden();
  await page.getByRole('link', { name: 'Start' }).last().click();
  await expect(page.getByRole('heading', { name: 'Start' })).toBeVisible();
});

test('another user of the same device sees no data of the first', { tag: '@app' }, async ({
  page,
  context,
}) => {
  await signIn(page, 'crew1');
  await expect(page.getByText('Auenviertel')).toBeVisible();
  await page.getByRole('button', { name: 'Abmelden' }).click();
  await expect(page.getByTestId('login-submit')).toBeVisible();

  await signIn(page, 'other');
  await expect(page.getByText('Leuchtturmweg').first()).toBeVisible();
  await expect(page.getByText('Auenviertel')).toHaveCount(0);
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible();
  await context.setOffline(true);
  await expect(page.getByText('Leuchtturmweg').first()).toBeVisible();
  await expect(page.getByText('Auenviertel')).toHaveCount(0);
});

test('a refused sign-in is explained in the user’s language', { tag: '@app' }, async ({ page, server }) => {
  await page.goto('/home');
  await page.getByRole('combobox').selectOption('ru');
  await page.getByTestId('login-input').fill('crew1');
  await page.getByTestId('password-input').fill('wrong');
  server.testControls.injectFault({
    path: '^/auth/login$',
    what: { type: 'REFUSE', status: 429, code: 'RATE_LIMITED', retryAfter: 30 },
  });
  await page.getByTestId('login-submit').click();
  await expect(page.getByRole('alert')).toContainText('попыток входа');
  await expect(page.getByTestId('login-submit')).toBeEnabled();
});

test('a sign-in that the server never answers can be repeated', { tag: '@app' }, async ({ page, server }) => {
  await page.addInitScript(() => {
    const { timeout } = AbortSignal;
    AbortSignal.timeout = (milliseconds) => timeout.call(AbortSignal, milliseconds / 10);
  });
  await page.goto('/');
  server.testControls.injectFault({ path: '^/auth/login$', what: { type: 'NEVER_ANSWER' } });
  await page.getByTestId('login-input').fill('crew1');
  await page.getByTestId('password-input').fill(demoPassword);
  await page.getByTestId('login-submit').click();
  await expect(page.getByRole('alert')).toBeVisible();
  await page.getByTestId('login-submit').click();
  await page.waitForURL('**/home');
});
