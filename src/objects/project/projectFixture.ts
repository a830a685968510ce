import type { Project } from '../../core/contracts/projects.ts';

export const projectFixture: Project = {
  id: 'aaaaaaaa-0000-4000-8000-000000000001',
  name: 'Auenviertel',
  locality: 'Auenstadt',
  description: null,
  status: 'ACTIVE',
  createdAt: '2026-03-01T08:00:00.000Z',
  updatedAt: '2026-03-01T08:00:00.000Z',
  version: 1,
};
