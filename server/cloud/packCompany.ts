/*
 * Streams a company's records as JSON and its stored files into one ZIP archive, handing finished
 * parts to the caller's write function instead of holding the whole archive in memory. Data goes
 * through add, which feeds one entry at a time to the shared zip and gives way to other requests
 * between steps. Because requests can change the records meanwhile, the archive isn't a snapshot
 * of a single moment. Entries must be awaited one after another, and the archive is ended last.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';
import { strToU8, Zip, ZipDeflate, ZipPassThrough } from 'fflate';
import type { CompanyRecord, UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type Store, toJson } from '../Store.ts';
import { photoPlace } from './photoPlace.ts';
import { toFileName } from './toFileName.ts';

/** Number of bytes to compress before the server handles other requests. */
const step = 1024 * 1024;

/** Writes all data of a company as a ZIP file, part by part. */
export async function packCompany(
  { files, records }: Store,
  company: CompanyRecord,
  write: (part: Uint8Array) => void,
): Promise<void> {
  // The callback runs inside add, push and end, so an error thrown here or by write rejects the
  // promise of packCompany.
  const zip = new Zip((error, part) => {
    if (error) throw error;
    write(part);
  });

  // The entry must join the archive before its first push, because joining connects its output to
  // the archive.
  async function add(file: ZipDeflate | ZipPassThrough, bytes: Uint8Array): Promise<void> {
    zip.add(file);
    // With 2.5 MiB, the loop pushes 1, 1 and 0.5 MiB, since subarray stops at the end of the
    // bytes.
    for (let start = 0; start < bytes.length; start += step) {
      file.push(bytes.subarray(start, start + step));
      await nextTurn();
    }
    // The empty final push marks the end of the entry. It is also the only push for an empty file.
    file.push(new Uint8Array(), true);
  }

  async function addRecords(path: readonly string[], content: unknown): Promise<void> {
    await add(new ZipDeflate(toPath(path)), strToU8(toJson(content)));
  }

  /** Photos and documents are already compressed, so they are stored as they are. */
  async function addFile(path: readonly string[], bytes: Buffer | undefined): Promise<void> {
    // A record whose file is missing stays in the JSON, and the backup goes on without the file.
    if (bytes !== undefined) await add(new ZipPassThrough(toPath(path)), bytes);
  }

  async function addProject(project: ProjectRecord): Promise<void> {
    // Projects may share a name.
    const folder = `${project.name} ${project.id}`;
    await addRecords([folder, 'project.json'], project);
    // The list is copied, since requests handled during the awaits may change the map.
    for (const photo of [...project.photos.values()]) {
      const path = [folder, 'photos', ...photoPlace(project, photo)];
      await addFile(path, files.read(project.id, photo.id));
    }
    // The id in front keeps documents with the same original name apart.
    for (const { id, originalName } of [...project.documents.values()]) {
      await addFile([folder, 'documents', `${id}_${originalName}`], files.read(project.id, id));
    }
  }

  const isOwn = ({ companyId }: { readonly companyId: string }) => companyId === company.id;
  await addRecords(['company.json'], describeCompany(company));
  await addRecords(['users.json'], [...records.users.values()].filter(isOwn).map(describeUser));
  for (const project of [...records.projects.values()].filter(isOwn)) await addProject(project);
  for (const draft of [...records.imports.values()].filter(isOwn)) {
    await addRecords(['imports', `${draft.id}.json`], draft);
    await addFile(['imports', `${draft.id}.pdf`], files.read('imports', draft.id));
  }
  // Writes the ZIP directory, without which the archive can't be opened normally.
  zip.end();
}

/**
 * Slashes inside a name are replaced before joining, so each name stays one level of the path.
 */
function toPath(names: readonly string[]): string {
  return names.map(toFileName).join('/');
}

// Each member is listed explicitly, since members added to these records later may be secret.

function describeCompany(company: CompanyRecord) {
  const { id, createdAt, name, version, photoCaption, photoStorage, drums, cassetteReceipts, cloud } =
    company;
  const { provider, drives } = photoStorage;
  return {
    id,
    createdAt,
    name,
    version,
    photoCaption,
    photoStorage: { provider, drives },
    drums,
    cassetteReceipts,
    cloud: cloud.settings,
  };
}

function describeUser({ id, createdAt, login, email, name, role, languageMode, blocked }: UserRecord) {
  return { id, createdAt, login, email, name, role, languageMode, blocked };
}
