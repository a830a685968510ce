import { useQueryClient } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { Navigate, Route, Routes } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import { showWithServer } from '../../core/ui/showWithServer.tsx';
import { ProjectScreen } from '../../objects/project/ProjectScreen.tsx';
import { CategoryProjectChooser } from './CategoryProjectChooser.tsx';
import { HomeScreen } from './HomeScreen.tsx';
import { MyTasksScreen } from './MyTasksScreen.tsx';
import { ProjectListScreen } from './ProjectListScreen.tsx';

const projectId = 'aaaaaaaa-0000-4000-8000-000000000001';
const user: User = {
  id: 'cccccccc-0000-4000-8000-000000000001',
  login: 'crew1',
  email: 'crew1@example.com',
  name: 'Kai',
  role: 'EMPLOYEE',
  languageMode: 'de',
  mustChangePassword: false,
  organizationId: 'cccccccc-0000-4000-8000-000000000009',
  organizationName: 'Nordlicht Tiefbau',
};

it.each<[string, ReactNode, lost: RegExp, shown: string]>([
  ['the project list', <ProjectListScreen key="" user={user} />, /projects\?/, 'Auenviertel'],
  ['a project’s card', <ProjectListScreen key="" user={user} />, /summary=true/, '50 %'],
  ['the choice of a project', <CategoryProjectChooser key="" user={user} />, /projects\?/, 'Auenviertel'],
  ['the dashboard', <HomeScreen key="" user={user} />, /summary=true/, '50 %'],
  ['the user’s tasks', <MyTasksScreen key="" user={user} />, /assignee=/, 'KVz 1'],
  ['a project’s page', <ProjectPage key="" />, /projects\/[^/?]+$/, 'Auenviertel'],
])('%s comes back after a lost answer, and outlasts the next one', async (_, screen, lost, shown) => {
  let isAway = true;
  showWithServer(
    <>
      {screen}
      <RefreshButton />
    </>,
    (to) => (isAway && lost.test(to) ? new Response('', { status: 503 }) : answer(to)),
  );
  const retry = page.getByRole('button', { name: 'Erneut versuchen' }).first();
  const content = page.getByText(shown).first();
  await expect.element(retry).toBeVisible();
  isAway = false;
  await retry.click();
  await expect.element(content).toBeVisible();
  await expect.element(retry).not.toBeInTheDocument();

  isAway = true;
  await page.getByRole('button', { name: 'refresh' }).click();
  await expect.element(retry).toBeVisible();
  await expect.element(content).toBeVisible();
});

function ProjectPage() {
  return (
    <Routes>
      <Route path="/projects/:id" element={<ProjectScreen user={user} />} />
      <Route path="*" element={<Navigate to={`/projects/${projectId}`} />} />
    </Routes>
  );
}

function RefreshButton() {
  const cache = useQueryClient();
  return (
    <button type="button" onClick={() => void cache.invalidateQueries()}>
      refresh
    </button>
  );
}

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
const progress = { percent: 50, planningComplete: true };
const count = { total: 1 };
const task = { id: projectId, kind: 'Kvz', label: 'KVz 1', status: 'ACTIVE', progress };
const summary = {
  overall: progress,
  counts: {},
  objectCounts: { Kvz: count, Muffe: count, Pop: count },
  objects: [],
  activity: [],
  comments: [],
};

function answer(to: string): unknown {
  if (to.includes('summary=true')) return summary;
  if (to.includes('assignee=')) return { objects: [task], total: 1 };
  if (to.includes('/projects?')) return { items: [project], total: 1 };
  if (to.endsWith('/summary')) return { total: 1, completed: 0, withIssues: 0, workProgress: 50 };
  return project;
}
