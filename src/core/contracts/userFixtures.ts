import type { User } from './accounts.ts';

/** Users for tests: one of a crew, and one of the same company's office. */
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
