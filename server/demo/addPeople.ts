/*
 * Creates two companies and their accounts, and returns the records that later steps need as
 * authors of changes. Each account is made from common defaults, which a person's own fields
 * override. Settings that are not part of the input are written to the records afterwards.
 */
import { createCompany, createUser, type UserInput } from '../accounts/createAccount.ts';
import type { Creation } from '../Change.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Records } from '../Store.ts';

/**
 * Login and name are required; the remaining fields fall back to the defaults in `addUser`.
 */
type Person = Partial<UserInput> & Pick<UserInput, 'login' | 'name'>;

/** Adds the demo company with its office and crews, and a second company. */
export function addPeople(records: Records, passwordHash: string, daysAgo: (days: number) => Creation) {
  // Accounts date from 200 days ago, after both companies, which are 400 and 300 days old. Since
  // `person` is spread last, even an explicit `email: null` replaces the address built from the
  // login.
  const addUser = (company: CompanyRecord, person: Person) =>
    createUser(records, daysAgo(200), company, {
      email: `${person.login}@example.com`,
      role: 'EMPLOYEE',
      passwordHash,
      mustChangePassword: false,
      ...person,
    });

  const company = createCompany(records, daysAgo(400), 'Musterbau Glasfaser GmbH');
  company.photoCaption = { ...company.photoCaption, company: 'Musterbau Glasfaser', revision: 3 };
  // Changes the existing drive settings in place, so fields not named here keep their values.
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
  // Adds 21 more crews, 4 to 24, to those named above.
  for (let number = 4; number <= 24; number += 1) {
    addUser(company, { login: `crew${number}`, name: `Kolonne ${number}` });
  }

  const neighbour = createCompany(records, daysAgo(300), 'Nordlicht Tiefbau GmbH');
  const neighbourOffice = addUser(neighbour, { login: 'other.office', name: 'Ewa Nowak', role: 'ADMIN' });
  addUser(neighbour, { login: 'other', name: 'Paul Hansen' });
  return { company, office, crew1, crew2, neighbourOffice };
}
