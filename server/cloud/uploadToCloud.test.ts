/*
 * Tests uploads, backups and the job log against a real Store in a temporary folder filled with
 * demo records. Each test gets a new folder, store and company, so it may change settings, names
 * and jobs freely. The checks look both at the job records and at what lies on disk.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { makeDemoRecords } from '../demo/makeDemoRecords.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { CompanyRecord } from '../records/people.ts';
import { Store } from '../Store.ts';
import { backUp, endBrokenBackups } from './backUp.ts';
import { nameProjectFolder } from './nameProjectFolder.ts';
import { uploadToCloud } from './uploadToCloud.ts';

let folder: string;
let store: Store;
let company: CompanyRecord;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'cloud-'));
  store = new Store(join(folder, 'records.json'), (files) => makeDemoRecords('', files));
  company = findDemoRecord(store.records.companies, 'name', 'Musterbau Glasfaser GmbH');
});
afterEach(() => rmSync(folder, { recursive: true }));

const change = () => store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
/**
 * Every upload holds the single byte x, which later shows that the file can be read back from its
 * path.
 */
const upload = (...place: string[]) =>
  uploadToCloud(store, company, change(), { kind: 'REPORT', place, bytes: Buffer.from('x') });

it('keeps all files inside the company’s folder, whatever their names', () => {
  // The names cover parent folders, absolute paths, control characters, reserved device names and
  // excessive length. As a folder in the place, '..' becomes '_', and 'NUL' becomes '_NUL'.
  const names = [
    '..',
    '../..',
    '../../../../../outside',
    '/etc/passwd',
    'C:\\outside',
    '..\\..\\outside',
    '.',
    '',
    ' .. ',
    'a\u0000b',
    'NUL',
    'com1.txt',
    'Я'.repeat(300),
    `${'..'.repeat(200)}/`,
  ];
  for (const name of names) {
    company.cloud.settings.companyFolderName = name;
    const { remotePath, status } = upload(name, name, `${name}.xlsx`);
    expect(status, name).toBe('SUCCEEDED');
    // The four segments are the company's folder, two folders from the place and the file name.
    // More would mean that a slash within a name had split it.
    expect(remotePath.split('/'), name).toHaveLength(4);
    // Matches segments that are empty, made of one or two dots, or reserved, and any backslash or
    // colon.
    expect(remotePath, name).not.toMatch(/(^|\/)(\.{0,2}|nul|com1.*)(\/|$)|[\\:]/i);
    expect(remotePath, name).not.toContain('\u0000');
    expect(String(store.cloudFiles.read(company.id, remotePath)), name).toBe('x');
  }
  // Anything written outside the cloud folder but within the temporary one would appear in this
  // list.
  expect(readdirSync(folder).sort()).toEqual(['records.json.cloud', 'records.json.files']);
  expect(readdirSync(join(folder, 'records.json.cloud'))).toEqual([company.id]);
});

it('writes a backup to disk while packing it', async () => {
  const { remotePath, fileSizeBytes } = await backUp(store, company, change());
  const bytes = store.cloudFiles.read(company.id, remotePath) ?? Buffer.of();
  // A missing size becomes -1, which no length equals, so the test fails instead of passing by
  // chance.
  expect(bytes).toHaveLength(fileSizeBytes ?? -1);
  expect(Object.keys(unzipSync(bytes))).toContain('users.json');
});

it('marks a backup as failed that was interrupted by a server restart', async () => {
  // Without an await, backUp has already run far enough to set the job to PROCESSING, and save
  // catches it in that state.
  const running = backUp(store, company, change());
  store.save();
  store.close();
  // Lets the first store finish its writing, so that it can't put the file back after the cleanup
  // below.
  await running;
  const restarted = new Store(join(folder, 'records.json'), () => store.records);
  endBrokenBackups(restarted);
  const job = restarted.records.companies.get(company.id)?.cloud.jobs.at(-1);
  expect(job).toMatchObject({ kind: 'BACKUP', status: 'FAILED', lastError: 'NOT_STORED' });
  expect(restarted.cloudFiles.read(company.id, job?.remotePath ?? '')).toBeUndefined();
});

it('distinguishes long file names with the same beginning', () => {
  // The 32 characters repeated 8 times give 256, above the limit of 200 bytes. The differing digit
  // is cut off, and only the hash of the full name tells the two apart.
  const long = 'Ausbau Auenviertel und Umgebung '.repeat(8);
  const [first, second] = [upload(`${long}1.xlsx`), upload(`${long}2.xlsx`)];
  expect(first.remotePath).not.toBe(second.remotePath);
  expect(first.remotePath).toMatch(/\.xlsx$/);
});

it('separates the files of projects with the same name', () => {
  const projects = [...store.records.projects.values()].filter(({ companyId }) => companyId === company.id);
  const [first, second, third] = projects;
  if (!first || !second || !third) throw new Error('The demo has too few projects');
  // The slash and the colon both become an underscore, so all three names would lead to the folder
  // Süd_West.
  [first.name, second.name, third.name] = ['Süd/West', 'Süd/West', 'Süd:West'];
  const paths = projects.map((project) => upload(nameProjectFolder(store, project), 'Heute.xlsx').remotePath);
  expect(new Set(paths).size).toBe(projects.length);
  expect(paths[0]).toBe('Musterbau Glasfaser GmbH/Süd_West/Heute.xlsx');
});

it('removes the oldest uploads from the log, but no backup that is still in the cloud', () => {
  const backup = company.cloud.jobs.find(({ kind }) => kind === 'BACKUP');
  // A backup without prunedAt counts as still stored, so trimming the log has to pass over it.
  if (backup) backup.prunedAt = null;
  for (let number = 0; number < 1100; number += 1) upload(`${number}`);
  const { jobs, forgottenUploads } = company.cloud;
  expect(jobs).toHaveLength(1000);
  expect(jobs).toContain(backup);
  // Jobs that leave the log after a success are still counted. The 1100 uploads here are added to
  // the 2 that the demo company starts with.
  expect(forgottenUploads + jobs.filter(({ status }) => status === 'SUCCEEDED').length).toBe(1102);
});
