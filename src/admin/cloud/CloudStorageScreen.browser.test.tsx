import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import type { CloudConfig, CloudJob } from '../../core/contracts/cloudStorage.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { CloudStorageScreen } from './CloudStorageScreen.tsx';

const user = { id: 'office', role: 'ADMIN' } as User;
const stored: CloudConfig = {
  version: 4,
  provider: 'WEBDAV',
  enabled: true,
  companyFolderName: null,
  organizationName: 'Musterbau',
  configJson: { webdavUrl: 'https://cloud.example' },
  hasCredentials: true,
  autoUploadPhotos: true,
  backupScheduleEnabled: true,
  backupWeekday: 0,
  backupHour: 3,
  backupMinute: 0,
  backupTimezone: 'Europe/Berlin',
  backupRetentionCount: 4,
  lastTestAt: null,
  lastTestStatus: null,
  lastTestError: null,
  queue: { pending: 1, processing: 1, succeeded: 3, failed: 1 },
};
const failedJob: CloudJob = {
  id: '3f0b8f3e-5d2a-4a56-9c0e-0d5f5a0c7a11',
  kind: 'BACKUP',
  status: 'FAILED',
  remotePath: 'Musterbau/Бэкапы/one.zip',
  createdAt: '2026-03-02T08:00:00Z',
  completedAt: null,
  fileSizeBytes: 1536,
  lastError: 'No room left',
  prunedAt: null,
};

const outcome = page.getByRole('status');
const press = (name: string) => page.getByRole('button', { name }).click();
const provider = page.getByLabelText('Anbieter');
const password = page.getByLabelText('Passwort');
const savedHint = page.getByText(/^Zugangsdaten sind gespeichert/);

it('saves only the values of the selected provider, and then shows the settings from the server', async () => {
  const server = open({ provider: 'NONE', enabled: false, hasCredentials: false, configJson: {} });
  await expect.element(page.getByRole('button', { name: 'Verbindung prüfen' })).toBeDisabled();
  await provider.selectOptions('ONEDRIVE');
  await page.getByLabelText('Client Secret').fill('for OneDrive');
  await provider.selectOptions('WEBDAV');
  await expect.element(page.getByLabelText(/Cloud-Upload/)).toBeChecked();
  await password.fill('new');
  const kept = page.getByLabelText(/^Anzahl aufzubewahrender/);
  await kept.fill('60');
  await provider.click();
  await expect.element(kept).toHaveValue('52');
  await press('Speichern');

  await expect.element(outcome).toHaveTextContent('Einstellungen des Cloud-Speichers gespeichert.');
  expect(server.sent.at(-1)?.body).toMatchObject({
    version: 4,
    provider: 'WEBDAV',
    enabled: true,
    backupRetentionCount: 52,
    credentials: { webdavPassword: 'new' },
  });
  await expect.element(password).toHaveValue('');
  await expect.element(savedHint).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Backup jetzt erstellen' })).toBeEnabled();
});

it('mentions stored credentials only for the provider and the sign-in method that have some', async () => {
  open({ provider: 'GOOGLE_DRIVE', configJson: { authMode: 'OAUTH2' } });
  await expect.element(savedHint).toBeVisible();
  await page.getByLabelText('Art der Authentifizierung').selectOptions('SERVICE_ACCOUNT');
  await expect.element(savedHint).not.toBeInTheDocument();
  await provider.selectOptions('WEBDAV');
  await expect.element(password).toBeVisible();
  await expect.element(savedHint).not.toBeInTheDocument();
});

it.each([
  ['the user has typed, too', 'mine', 'mine'],
  ['was shown beside it', undefined, 'before'],
])(
  'loads a colleague’s settings, but saves a typed password with the user name that %s',
  async (_, typed, user) => {
    const server = open({ configJson: { ...stored.configJson, webdavUsername: 'before' } });
    if (typed) await page.getByLabelText('Benutzername').fill(typed);
    await password.fill('typed');
    const configJson = { ...stored.configJson, webdavUsername: 'a colleague' };
    server.change({ version: 5, companyFolderName: 'By a colleague', configJson });
    await press('Speichern');
    await expect.element(outcome).toHaveTextContent('Die Daten wurden inzwischen geändert.');
    await expect.element(page.getByLabelText('Benutzername')).toHaveValue(user);

    await press('Aktuelle Daten laden');
    await expect.element(page.getByLabelText('Stammordner')).toHaveValue('By a colleague');
    await expect.element(page.getByLabelText('Benutzername')).toHaveValue(user);
    await expect.element(password).toHaveValue('typed');
    await expect.element(outcome).not.toBeInTheDocument();
    await press('Speichern');
    await expect.element(outcome).toHaveTextContent('gespeichert');
    expect(server.sent.at(-1)?.body).toMatchObject({
      version: 5,
      companyFolderName: 'By a colleague',
      configJson: { webdavUsername: user },
      credentials: { webdavPassword: 'typed' },
    });
  },
);

it.each([
  ['Verbindung prüfen', { ok: false, error: '401' }, 'Verbindungsprüfung fehlgeschlagen: 401'],
  ['Alle Fotos hochladen', { enqueued: 0, succeeded: 2, failed: 1 }, 'hochgeladen: 2, Fehler: 1.'],
  ['Backup jetzt erstellen', { job: failedJob }, 'Backup fehlgeschlagen: No room left'],
  ['Backup jetzt erstellen', 'lost', 'Nicht gespeichert.'],
  ['Erneut versuchen', Response.json({ code: 'RATE_LIMITED' }, { status: 429 }), 'Zu viele Anfragen'],
])('“%s” shows what went wrong, and refreshes the data of the page', async (button, answer, text) => {
  const server = open({}, answer);
  await expect.element(page.getByText('Musterbau/Бэкапы/one.zip')).toBeVisible();
  server.change({ queue: { ...stored.queue, succeeded: 77 } });
  await press(button);
  await expect.element(outcome).toHaveTextContent(text);
  await expect.element(outcome).toHaveClass('failure-note');
  await expect.element(page.getByText('77').last()).toBeVisible();
});

it('after a lost answer, waits for the end of the running backup instead of starting a second one', async () => {
  const backup = { ...failedJob, id: crypto.randomUUID(), lastError: null };
  const running = { items: [{ ...backup, status: 'PROCESSING' }, failedJob] };
  const ended = { items: [{ ...backup, status: 'SUCCEEDED', remotePath: 'Musterbau/two.zip' }, failedJob] };
  const before = { items: [failedJob] };
  const server = open({}, 'lost', [before, before, running, running, ended]);
  await expect.element(page.getByText('Musterbau/Бэкапы/one.zip')).toBeVisible();
  await press('Backup jetzt erstellen');
  await expect.element(outcome).toHaveClass('failure-note');
  await press('Backup jetzt erstellen');
  await expect.element(outcome).toHaveTextContent('Musterbau/two.zip');
  expect(server.sent).toHaveLength(1);
});

it('reports that the settings weren’t saved as soon as the server is reachable again', async () => {
  let isAway = false;
  renderWithServer(<CloudStorageScreen user={user} />, (to) => {
    if (isAway) throw new TypeError('Failed to fetch');
    return to.endsWith('/config') ? stored : { items: [] };
  });
  await page.getByLabelText('Stammordner').fill('Musterbau');
  isAway = true;
  await press('Speichern');
  await expect.element(outcome).toHaveTextContent('nicht erreichbar');
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(outcome).toHaveTextContent('Nicht gespeichert.');
});

it('shows an error instead of an empty log if the log can’t be read', async () => {
  const server = open({}, {}, [Response.json({}, { status: 503 }), { items: [] }]);
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(page.getByText('Noch keine Uploads.')).not.toBeInTheDocument();
  await press('Erneut versuchen');
  await expect.element(page.getByText('Noch keine Uploads.')).toBeVisible();
  expect(server.sent).toEqual([]);
});

/** Opens the page with the company's stored settings. `change` replaces them, like a colleague's save. */
function open(settings: Partial<CloudConfig> = {}, answer: unknown = {}, logs: unknown[] = []) {
  let config = { ...stored, ...settings };
  const server = renderWithServer(<CloudStorageScreen user={user} />, (to) => {
    if (to === 'GET /api/cloud/config') return config;
    if (to.startsWith('GET')) return logs.shift() ?? { items: [failedJob] };
    if (to.startsWith('PUT')) return save(server.sent.at(-1)?.body);
    if (answer === 'lost') throw new TypeError('Failed to fetch');
    return answer;
  });

  function save(body: unknown) {
    const { credentials, ...sent } = body as CloudConfig & { credentials?: object };
    if (sent.version !== config.version) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    config = { ...config, ...sent, version: sent.version + 1, hasCredentials: Boolean(credentials) };
    return config;
  }
  return {
    sent: server.sent,
    change: (changed: Partial<CloudConfig>) => {
      config = { ...config, ...changed };
    },
  };
}
