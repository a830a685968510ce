/*
 * Tests cloud storage through HTTP requests, and checks the effects directly in the server's
 * store. The office client saves settings, starts uploads and backups, and retries jobs; the tests
 * then read the stored files by company id and remote path. The secret `wrong` makes an operation
 * fail, and saving another one lets it succeed, so failures can be switched on and off between two
 * requests. Each test starts its own server, so none depends on what another one saved or
 * uploaded.
 */
import { strFromU8, unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { CloudJob } from '../../src/core/contracts/cloudStorage.ts';
import { CloudConfig, CloudJobs } from '../../src/core/contracts/cloudStorage.ts';
import { uploadToCloud } from '../cloud/uploadToCloud.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { CompanyRecord } from '../records/people.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
let company: CompanyRecord;
beforeEach(async () => {
  server = await startServer();
  office = await TestClient.signedIn(server.address, 'office');
  // This is the record that the server itself works with, so later changes such as newly stored
  // credentials show up in it.
  company = findDemoRecord(server.store.records.companies, 'name', 'Musterbau Glasfaser GmbH');
});
afterEach(() => server.close());

const readConfig = async () => CloudConfig.parse((await office.get('/cloud/config')).body);
const readJobs = async () => CloudJobs.parse((await office.get('/cloud/jobs?limit=50')).body).items;

/** Saves the current settings with some changes. */
async function save(changes: object) {
  // The fields named here belong only to the answer and are dropped from the input. The version
  // stays in it, so a save counts as up to date unless `changes` brings another version.
  const { organizationName, hasCredentials, lastTestAt, lastTestStatus, lastTestError, queue, ...input } =
    await readConfig();
  return office.send('PUT', '/cloud/config', { ...input, ...changes });
}

const google = (authMode: string) => ({ provider: 'GOOGLE_DRIVE', configJson: { authMode } });
const webdav = { provider: 'WEBDAV', configJson: { webdavUsername: 'musterbau' } };

it('keeps separate secrets for each provider and sign-in method, and never reveals them', async () => {
  const clientSecret = 'typed-secret-1';
  const refreshToken = 'typed-secret-2';
  // The order of the steps matters, because all of them change the same company. OAUTH2 comes
  // first with a wrong client secret and returns later, after other providers were saved in
  // between. WebDAV needs no secret here, since the demo company already has one, and LOCAL_VPS
  // passes the test without any.
  const steps = [
    { ...google('OAUTH2'), credentials: { clientSecret: 'wrong', refreshToken }, has: true, ok: false },
    { ...google('SERVICE_ACCOUNT'), has: false, ok: false },
    {
      ...google('SERVICE_ACCOUNT'),
      credentials: { serviceAccountJson: 'k'.repeat(20_000) },
      has: true,
      ok: true,
    },
    { provider: 'ONEDRIVE', configJson: { tenantId: 'common' }, has: false, ok: false },
    // The stored refresh token is kept when only the client secret is entered again.
    { ...google('OAUTH2'), credentials: { clientSecret }, has: true, ok: true },
    { provider: 'LOCAL_VPS', configJson: {}, has: false, ok: true },
    { ...webdav, has: true, ok: true },
    { provider: 'NONE', configJson: {}, has: false, ok: false },
  ];
  // `has` and `ok` are the expected results, so they are split off before the rest is sent as
  // changes.
  for (const { has, ok, ...changes } of steps) {
    const { version } = await readConfig();
    const saved = await save(changes);
    expect(saved.body, JSON.stringify(changes)).toMatchObject({ version: version + 1, hasCredentials: has });
    const test = await office.send('POST', '/cloud/test', {});
    expect(test.body, JSON.stringify(changes)).toMatchObject({
      ok,
      ...(!ok && { error: expect.any(String) }),
    });
    const after = await readConfig();
    expect(after).toMatchObject({ version: version + 1, lastTestError: test.body.error ?? null });
  }
  // `JSON.stringify` writes a Map as an empty object. Without this replacer the stored credentials
  // would be missing from the text, and the search for secrets would prove nothing.
  const kept = JSON.stringify([company.cloud, await readConfig()], (_, value) =>
    value instanceof Map ? [...value] : value,
  );
  // Finding the member's name shows that the credentials really are in the text. Only then does
  // the next check mean something; its `kkkk` stands for the long service account key.
  expect(kept).toContain('refreshToken');
  expect(kept).not.toMatch(/typed-secret|kkkk/);
});

it('refuses stale or invalid settings without changing anything', async () => {
  const before = await readConfig();
  // Each entry breaks one rule: a version that is one too low, a member of another provider, 501
  // characters where 500 are allowed, a secret that WebDAV does not use, an empty secret, and an
  // unknown time zone.
  const refused: [object, number][] = [
    [{ version: before.version - 1 }, 409],
    [{ configJson: { webdavUrl: 'https://cloud.example.com', clientId: 'x' } }, 400],
    [{ configJson: { webdavUrl: 'x'.repeat(501) } }, 400],
    [{ credentials: { clientSecret: 'x' } }, 400],
    [{ credentials: { webdavPassword: '' } }, 400],
    [{ backupTimezone: 'Musterstadt' }, 400],
  ];
  for (const [changes, status] of refused) {
    expect((await save(changes)).status, JSON.stringify(changes)).toBe(status);
  }
  expect(await readConfig()).toEqual(before);
});

it('backs up all data of the company, but no secrets', async () => {
  const { job } = (await office.send('POST', '/cloud/backup/now', {})).body;
  expect(job).toMatchObject({ kind: 'BACKUP', status: 'SUCCEEDED', lastError: null });
  // `\1` repeats the captured company name, so the folder and the file name must contain the same
  // one.
  expect(job.remotePath).toMatch(
    /^(Musterbau Glasfaser GmbH)\/Бэкапы\/Duderedi_\1_Backup_\d{4}-\d\d-\d\d_\d{6}\.zip$/,
  );
  const bytes = server.store.cloudFiles.read(company.id, job.remotePath);
  expect(bytes).toHaveLength(job.fileSizeBytes);
  const files = unzipSync(bytes ?? Buffer.alloc(0));
  const names = Object.keys(files);

  const { projects, users, sessions } = server.store.records;
  const site = findDemoRecord(projects, 'name', 'Auenviertel');
  for (const [id, suffix] of [
    ...[...site.photos.keys()].map((key) => [key, '.jpg'] as const),
    ...[...site.documents.keys()].map((key) => [key, '.pdf'] as const),
  ]) {
    // A file is found by the id in its name and by its ending, so the test does not depend on the
    // folders inside the archive.
    const name = names.find((candidate) => candidate.includes(id) && candidate.endsWith(suffix)) ?? '';
    // The two fallbacks differ on purpose: no bytes on one side, one zero byte on the other. A
    // file that is missing in both places is therefore not taken for equal.
    expect(Buffer.from(files[name] ?? []).equals(server.store.files.read(site.id, id) ?? Buffer.of(0))).toBe(
      true,
    );
  }

  const text = names
    .filter((name) => name.endsWith('.json'))
    .map((name) => strFromU8(files[name] ?? Buffer.of()));
  const all = text.join('\n');
  const own = [...projects.values()].filter(({ companyId }) => companyId === company.id);
  for (const { name } of own) expect(all).toContain(name);
  expect(all).toContain('Katrin Vogt');
  const { passwordHash } = findDemoRecord(users, 'login', 'office');
  // Session keys of all users are checked, not just those of this company, and also the name of
  // the credential member, because the stored credentials must not get into the archive at all.
  for (const secret of [passwordHash, ...sessions.keys(), 'webdavPassword', 'Leuchtturmweg', 'Ewa Nowak']) {
    expect(all).not.toContain(secret);
  }
});

it('keeps the configured number of backups, and removes none when a backup fails', async () => {
  const isThere = ({ remotePath }: CloudJob) =>
    server.store.cloudFiles.read(company.id, remotePath) !== undefined;
  const backUp = async (): Promise<CloudJob> => (await office.send('POST', '/cloud/backup/now', {})).body.job;
  // With 0, no backup is removed, so all three are still there afterwards.
  await save({ backupRetentionCount: 0 });
  // The backups run one after another, so `made` is ordered from the oldest to the newest. The
  // checks below rely on this.
  const made = [await backUp(), await backUp(), await backUp()];
  expect(made.map(isThere)).toEqual([true, true, true]);

  // The limit of 2 is already exceeded by the three existing backups, yet a failed backup must not
  // remove any of them.
  await save({ backupRetentionCount: 2, credentials: { webdavPassword: 'wrong' } });
  const failed = await backUp();
  expect(failed).toMatchObject({ status: 'FAILED', lastError: expect.stringContaining('Zugangsdaten') });
  expect(made.map(isThere)).toEqual([true, true, true]);

  await save({ credentials: { webdavPassword: 'right' } });
  // Only one of two simultaneous retries is accepted.
  const retry = () => office.send('POST', `/cloud/jobs/${failed.id}/retry`, {});
  // Both requests are sent before either is answered. Which one wins is open, so the statuses are
  // sorted before they are compared.
  const answers = await Promise.all([retry(), retry()]);
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 409]);
  // The retried backup is the newest now. Together with the last one of `made` it fills the limit
  // of 2, so the two oldest files are gone.
  expect(made.map(isThere)).toEqual([false, false, true]);
  const jobs = await readJobs();
  expect(made.map(({ id }) => jobs.find((job) => job.id === id)?.prunedAt !== null)).toEqual([
    true,
    true,
    false,
  ]);
});

it('uploads each photo to the cloud once, and retries failed uploads', async () => {
  const upload = async () => (await office.send('POST', '/cloud/sync/photos', {})).body;
  await save({ credentials: { webdavPassword: 'wrong' } });
  const first = await upload();
  // The number of photos depends on the demo data, so it is taken from the first answer and serves
  // as the reference for all later counts.
  expect(first).toEqual({ enqueued: first.failed, succeeded: 0, failed: expect.any(Number) });
  expect((await readConfig()).queue).toMatchObject({ pending: 0, processing: 0 });

  await save({ credentials: { webdavPassword: 'right' } });
  const [one] = await readJobs();
  expect(one).toMatchObject({ kind: 'PHOTO', status: 'FAILED' });
  // The newest job comes first in the list. Retrying it by itself leaves one photo less for the
  // next upload, which is why `first.failed - 1` is expected there.
  await office.send('POST', `/cloud/jobs/${one?.id}/retry`, {});
  expect(await upload()).toEqual({ enqueued: first.failed - 1, succeeded: first.failed - 1, failed: 0 });
  expect(await upload()).toEqual({ enqueued: 0, succeeded: 0, failed: 0 });

  const site = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  for (const job of (await readJobs()).filter(({ kind }) => kind === 'PHOTO')) {
    expect(job.remotePath).toMatch(
      /^Musterbau Glasfaser GmbH\/Фото\/[^/]+\/(PoP|Muffe|KVz)\/[^/]+\/[^/]+\.jpg$/,
    );
    // No file has the length -1, so a job without a size fails here.
    expect(server.store.cloudFiles.read(company.id, job.remotePath)).toHaveLength(job.fileSizeBytes ?? -1);
  }
  expect(site.photos.size).toBeGreaterThan(0);

  // None of the photos is in the new folder yet.
  await save({ companyFolderName: 'Neu' });
  // The count is the full number of the first attempt again, although the same photos were already
  // uploaded to the old folder.
  expect(await upload()).toMatchObject({ succeeded: first.failed });
});

it('keeps a failed report for a retry until a newer report replaces it', async () => {
  const place = ['Отчёты', 'Auenviertel', 'Heute.xlsx'];
  // Calls the upload directly instead of sending a request. The job is returned at once, even if
  // the upload failed. Each call uses the same place, so a later report takes the place of an
  // earlier one.
  const upload = (text: string) =>
    uploadToCloud(
      server.store,
      company,
      server.store.changeBy(findDemoRecord(server.store.records.users, 'login', 'office')),
      {
        kind: 'REPORT',
        place,
        bytes: Buffer.from(text),
      },
    );
  const read = () =>
    String(server.store.cloudFiles.read(company.id, `Musterbau Glasfaser GmbH/${place.join('/')}`));
  const retry = (id: string) => office.send('POST', `/cloud/jobs/${id}/retry`, {});

  await save({ credentials: { webdavPassword: 'wrong' } });
  // Both uploads fail. The second replaces the first, so only `older` can be retried from here on,
  // and `oldest` is answered with 404 even once the password is right.
  const [oldest, older] = [upload('oldest'), upload('older')];
  expect((await retry(older.id)).body.job).toMatchObject({ status: 'FAILED' });
  await save({ credentials: { webdavPassword: 'right' } });
  expect((await retry(oldest.id)).status).toBe(404);
  expect((await retry(older.id)).body.job).toMatchObject({ status: 'SUCCEEDED', lastError: null });
  expect(read()).toBe('older');
  // A job that has succeeded is not run a second time.
  expect((await retry(older.id)).status).toBe(409);
  upload('newest');
  expect(read()).toBe('newest');

  await save({ enabled: false });
  for (const path of ['/cloud/backup/now', '/cloud/sync/photos', `/cloud/jobs/${older.id}/retry`]) {
    const { status, body } = await office.send('POST', path, {});
    expect([status, body.code], path).toEqual([409, 'CLOUD_PROVIDER_NOT_CONFIGURED']);
  }
});
