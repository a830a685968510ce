import { useQueryClient } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { Navigate, Route, Routes } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { crewUser } from '../../core/contracts/userFixtures.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { ProjectScreen } from '../../objects/project/ProjectScreen.tsx';
import { projectFixture } from '../../objects/project/projectFixture.ts';
import { CategoryProjectChooser } from './CategoryProjectChooser.tsx';
import { HomeScreen } from './HomeScreen.tsx';
import { MyTasksScreen } from './MyTasksScreen.tsx';
import { ProjectListScreen } from './ProjectListScreen.tsx';

it.each<[string, ReactNode, lost: RegExp, shown: string]>([
  ['the project list', <ProjectListScreen key="" user={crewUser} />, /projects\?/, 'Auenviertel'],
  ['a project’s card', <ProjectListScreen key="" user={crewUser} />, /summary=true/, '50 %'],
  ['the project chooser', <CategoryProjectChooser key="" user={crewUser} />, /projects\?/, 'Auenviertel'],
  ['the dashboard', <HomeScreen key="" user={crewUser} />, /summary=true/, '50 %'],
  ['the user’s tasks', <MyTasksScreen key="" user={crewUser} />, /assignee=/, 'KVz 1'],
  ['a project’s page', <ProjectPage key="" />, /projects\/[^/?]+$/, 'Auenviertel'],
])(
  'a retry loads %s after a lost answer, and a failed refresh keeps what is shown',
  async (_, screen, lost, shown) => {
    let isAway = true;
    renderWithServer(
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
  },
);

function ProjectPage() {
  return (
    <Routes>
      <Route path="/projects/:id" element={<ProjectScreen user={crewUser} />} />
      <Route path="*" element={<Navigate to={`/projects/${projectFixture.id}`} />} />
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

const progress = { percent: 50, planningComplete: true };
const count = { total: 1 };
const task = { id: projectFixture.id, kind: 'Kvz', label: 'KVz 1', status: 'ACTIVE', progress };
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
  if (to.includes('/projects?')) return { items: [projectFixture], total: 1 };
  if (to.endsWith('/summary')) return { total: 1, completed: 0, withIssues: 0, workProgress: 50 };
  return projectFixture;
}
