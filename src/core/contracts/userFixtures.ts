import type { User } from './accounts.ts';

/** Test users of the same company: an employee in a crew, and an administrator in the office. */
export const crewUser: User = {
  id: 'cccccccc-0000-4000-8000-000000000001',
  login: 'crew1',
  email: null,
  name: 'Jonas Beck',
  role: 'EMPLOYEE',
  languageMode: 'de',
  mustChangePassword: false,
  organizationId: 'cccccccc-0000-4000-8000-000000000009',
  organizationName: 'Nordlicht Tiefbau',
};
export const officeUser: User = {
  ...crewUser,
  id: 'cccccccc-0000-4000-8000-000000000002',
  login: 'office',
  name: 'Katrin Vogt',
  role: 'ADMIN',
};
