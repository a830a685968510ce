/*
 * Creates the records of companies and users and stores them in the server's records. Ids and
 * creation times come from the Creation that is passed in, and a user is stored only if the login
 * and e-mail address are free. Passwords arrive here already hashed.
 */
import type { UserRole } from '../../src/core/contracts/accounts.ts';
import { DEFAULT_PHOTO_CAPTION } from '../../src/core/contracts/photos.ts';
import type { Creation } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import { createCloud } from '../records/cloud.ts';
import type { CompanyRecord, UserRecord } from '../records/people.ts';
import { createPhotoStorage } from '../records/photoStorage.ts';
import type { Records } from '../Store.ts';

export function createCompany(records: Records, creation: Creation, name: string): CompanyRecord {
  const company: CompanyRecord = {
    id: creation.newId(),
    createdAt: creation.at,
    name,
    version: 0,
    photoCaption: DEFAULT_PHOTO_CAPTION,
    photoStorage: createPhotoStorage(),
    drums: new Map(),
    cassetteReceipts: new Map(),
    cloud: createCloud(),
  };
  records.companies.set(company.id, company);
  return company;
}

export interface UserInput {
  readonly login: string;
  readonly email: string | null;
  readonly name: string;
  readonly role: UserRole;
  readonly passwordHash: string;
  readonly mustChangePassword: boolean;
}

/** Refuses logins and e-mail addresses that are taken. They are unique on the whole server, across companies. */
export function checkIsFree({ users }: Records, { login, email }: Pick<UserInput, 'login' | 'email'>): void {
  for (const other of users.values()) {
    if (other.login === login) throw new Refusal(409, 'LOGIN_ALREADY_TAKEN');
    // Any number of users may have no e-mail address, so null never counts as taken.
    if (email !== null && other.email === email) throw new Refusal(409, 'EMAIL_ALREADY_TAKEN');
  }
}

export function createUser(
  records: Records,
  creation: Creation,
  company: CompanyRecord,
  input: UserInput,
): UserRecord {
  // This has to come before the new record is stored, or the user would collide with their own
  // login. As it throws, a refused user leaves no trace in the records.
  checkIsFree(records, input);
  const user: UserRecord = {
    id: creation.newId(),
    companyId: company.id,
    createdAt: creation.at,
    languageMode: 'auto',
    blocked: false,
    ...input,
  };
  records.users.set(user.id, user);
  return user;
}
