import { Route, Routes } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import { showWithServer } from '../../core/ui/showWithServer.tsx';
import { ProjectScreen } from './ProjectScreen.tsx';

const projectId = 'aaaaaaaa-0000-4000-8000-000000000001';
const administrator: User = {
  id: 'cccccccc-0000-4000-8000-000000000001',
  login: 'office',
  email: 'office@example.com',
  name: 'Ada',
  role: 'ADMIN',
  languageMode: 'de',
  mustChangePassword: false,
  organizationId: 'cccccccc-0000-4000-8000-000000000009',
  organizationName: 'Nordlicht Tiefbau',
};
const project = {
  id: projectId,
  name: 'Auenviertel',
  locality: 'Auenstadt',
  description: null,
  status: 'ACTIVE',
  createdAt: '2026-03-01T08:00:00.000Z',
  updatedAt: '2026-03-01T08:00:00.000Z',
  version: 1,
};
const warnings = { warnings: [{ code: 'DUPLICATE_CABLE', message: 'Kabel 12' }] };

it.each([
  { name: 'come a moment later', waitMs: 100, isAbove: true },
  { name: 'don’t come', waitMs: 60_000, isAbove: false },
])('the project’s page begins where it stays, though its import warnings $name', async (late) => {
  showWithServer(
    <Routes>
      <Route path="/projects/:id" element={<ProjectScreen user={administrator} />} />
    </Routes>,
    async (to) => {
      if (to.endsWith('/summary')) return { total: 1, completed: 0, withIssues: 0, workProgress: 50 };
      if (!to.endsWith('/import-warnings')) return project;
      await new Promise((resolve) => setTimeout(resolve, late.waitMs));
      return warnings;
    },
    `/projects/${projectId}`,
  );
  await expect.element(page.getByRole('heading', { name: 'Auenviertel' })).toBeVisible();
  expect(page.getByText('Import-Hinweise').query() !== null).toBe(late.isAbove);
});
