import { setImmediate as nextTurn } from 'node:timers/promises';
import { strToU8, Zip, ZipDeflate, ZipPassThrough } from 'fflate';
import type { CompanyRecord, UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type Store, toJson } from '../Store.ts';
import { photoPlace } from './photoPlace.ts';
import { toFileName } from './toFileName.ts';

/**
 * A .zip of everything that a company has, in the parts in which it came to be: nothing is in memory twice. Between the
 * files others get their answers.
 */
export async function packCompany(store: Store, company: CompanyRecord): Promise<Uint8Array[]> {
  const { files, records } = store;
  const parts: Uint8Array[] = [];
  const zip = new Zip((error, part) => {
    if (error) throw error;
    parts.push(part);
  });

  async function addRecords(path: readonly string[], content: unknown): Promise<void> {
    const file = new ZipDeflate(path.map(toFileName).join('/'));
    zip.add(file);
    file.push(strToU8(toJson(content)), true);
    await nextTurn();
  }

  /** Photos and documents are compressed already. */
  async function addFile(path: readonly string[], bytes: Buffer | undefined): Promise<void> {
    if (bytes === undefined) return;
    const file = new ZipPassThrough(path.map(toFileName).join('/'));
    zip.add(file);
    file.push(bytes, true);
    await nextTurn();
  }

  async function addProject(project: ProjectRecord): Promise<void> {
    // Projects may share a name.
    const folder = `${project.name} ${project.id}`;
    await addRecords([folder, 'project.json'], project);
    for (const photo of [...project.photos.values()]) {
      const path = [folder, 'photos', ...photoPlace(project, photo)];
      await addFile(path, files.read(project.id, photo.id));
    }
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
  zip.end();
  return parts;
}

// Member by member: what is added to these records later may be secret.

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
