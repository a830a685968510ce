import { createCompany, createUser, type UserInput } from '../accounts/createAccount.ts';
import type { Change } from '../Change.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createProject } from '../changes/createProject.ts';
import type { CompanyRecord, UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Records } from '../Store.ts';
import type { StoredFiles } from '../StoredFiles.ts';
import { addDrums } from './addDrums.ts';
import { fillPlanningProject } from './fillPlanningProject.ts';
import { fillWorkingProject } from './fillWorkingProject.ts';

const day = 24 * 60 * 60_000;

/** Gives a change by somebody, some days ago. */
export type ChangeBy = (user: UserRecord, daysAgo: number) => Change;

/** A company with its people and projects, and a second one beside it. The ids are the same every time. */
export function makeDemoRecords(passwordHash: string, files: StoredFiles): Records {
  const records: Records = {
    companies: new Map(),
    users: new Map(),
    sessions: new Map(),
    projects: new Map(),
    answeredRequests: new Map(),
  };
  const now = Date.now();
  let count = 0;
  const newId = () => `de000000-0000-4000-8000-${(count++).toString().padStart(12, '0')}`;
  // Each change is a little later than the one before it.
  const at = (daysAgo: number) => new Date(now - daysAgo * day - 60_000 + count).toISOString();
  const by: ChangeBy = (user, daysAgo) => ({ userId: user.id, at: at(daysAgo), newId });
  const addUser = (company: CompanyRecord, input: Partial<UserInput> & Pick<UserInput, 'login' | 'name'>) =>
    createUser(records, { at: at(200), newId }, company, {
      email: `${input.login}@example.com`,
      role: 'EMPLOYEE',
      passwordHash,
      mustChangePassword: false,
      ...input,
    });

  const company = createCompany(records, { at: at(400), newId }, 'Musterbau Glasfaser GmbH');
  company.photoCaption = { ...company.photoCaption, company: 'Musterbau Glasfaser', revision: 3 };
  Object.assign(company.photoStorage.drives.GOOGLE_DRIVE, {
    clientId: 'musterbau-fotos',
    secretSource: 'env',
  });
  const office = addUser(company, { login: 'office', name: 'Katrin Vogt', role: 'ADMIN' });
  const crew1 = addUser(company, { login: 'crew1', name: 'Jonas Beck' });
  const crew2 = addUser(company, { login: 'crew2', name: 'Oleg Markow' });
  office.languageMode = 'de';
  crew2.languageMode = 'ru';
  addUser(company, { login: 'newcomer', name: 'Mia Sommer', mustChangePassword: true });
  addUser(company, { login: 'office2', name: 'Daniel Kraus', role: 'ADMIN' });
  addUser(company, { login: 'former', name: 'Peter Lang' }).blocked = true;
  addUser(company, { login: 'crew3', name: 'Tomasz Wilk', email: null });
  for (let number = 4; number <= 24; number += 1) {
    addUser(company, { login: `crew${number}`, name: `Kolonne ${number}` });
  }

  const addProject = (name: string, locality = 'Musterstadt', description: string | null = null) =>
    createProject(records, by(office, 100), company.id, { name, locality, description, status: 'ACTIVE' });
  const drums = addDrums(company, by(office, 90));
  fillWorkingProject(addProject('Auenviertel', 'Musterstadt', 'Ausbau Auenviertel, Los 1 bis 3.'), {
    by,
    office,
    crew1,
    crew2,
    drums,
    files,
  });
  fillPlanningProject(addProject('Birkenpark', 'Musterstadt', 'Spleißplanung in Arbeit.'), {
    by,
    office,
    crew1,
  });
  addCabinets(addProject('Dorfring', 'Altdorf'), by(office, 80), 210);
  addProject('Erlengrund', 'Altdorf');
  addCabinets(addProject('Feldstraße'), by(office, 80), 3);
  addCabinets(addProject('Gartenstadt'), by(office, 80), 3);
  addProject('Hafenkante 2023', '').status = 'ARCHIVED';
  for (let number = 1; number <= 20; number += 1) {
    const section = addProject(`Ortsnetz ${number}`, 'Neudorf');
    addCabinets(section, by(office, 80), 2);
  }
  addToTrash(addProject('Kirchplatz'), by(office, 29), [crew1, crew2]);
  addToTrash(addProject('Mühlweg'), by(office, 45), []);

  const neighbour = createCompany(records, { at: at(300), newId }, 'Nordlicht Tiefbau GmbH');
  const neighbourOffice = addUser(neighbour, { login: 'other.office', name: 'Ewa Nowak', role: 'ADMIN' });
  addUser(neighbour, { login: 'other', name: 'Paul Hansen' });
  const byNeighbour = by(neighbourOffice, 60);
  const input = { locality: 'Nordhafen', description: null };
  const running = createProject(records, byNeighbour, neighbour.id, {
    ...input,
    name: 'Leuchtturmweg',
    status: 'ACTIVE',
  });
  addCabinets(running, byNeighbour, 4);
  createProject(records, byNeighbour, neighbour.id, { ...input, name: 'Deichstraße', status: 'ARCHIVED' });
  for (const project of records.projects.values()) {
    project.activity.sort((a, b) => a.createdAt.localeCompare(b.createdAt));
  }
  return records;
}

function addCabinets(project: ProjectRecord, change: Change, count: number): void {
  for (let number = 1; number <= count; number += 1) {
    createKvz(project, change, {
      number: `KVz ${number}`,
      address: `${project.name} ${number}`,
      latitude: 52.4 + number / 1000,
      longitude: 13.1 + number / 1000,
      plannedCassettes: 4,
    });
  }
}

/** With a report from each device that still holds unsent work for it. */
function addToTrash(project: ProjectRecord, change: Change, reporters: readonly UserRecord[]): void {
  addCabinets(project, change, 2);
  project.deletedAt = change.at;
  project.deletedById = change.userId;
  for (const [index, user] of reporters.entries()) {
    project.blockedDevices.set(change.newId(), {
      userId: user.id,
      reportedAt: change.at,
      pendingCount: 3 + index,
      photoCount: index,
    });
  }
}
