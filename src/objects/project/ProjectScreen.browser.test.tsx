import { Route, Routes } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { crewUser, officeUser } from '../../core/contracts/userFixtures.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { ProjectScreen } from './ProjectScreen.tsx';
import { projectFixture } from './projectFixture.ts';
import { projectSections } from './projectSections.ts';

const warnings = { warnings: [{ code: 'DUPLICATE_CABLE', message: 'Kabel 12' }] };

it.each([
  { name: 'arrive a moment later', waitMs: 100, isAbove: true },
  { name: 'never arrive', waitMs: 60_000, isAbove: false },
])(
  'nothing on the project’s page moves after it has appeared, although its import warnings $name',
  async (late) => {
    renderWithServer(
      <Routes>
        <Route path="/projects/:id" element={<ProjectScreen user={officeUser} />} />
      </Routes>,
      async (to) => {
        if (to.endsWith('/summary')) return { total: 1, completed: 0, withIssues: 0, workProgress: 50 };
        if (!to.endsWith('/import-warnings')) return projectFixture;
        await new Promise((resolve) => setTimeout(resolve, late.waitMs));
        return warnings;
      },
      `/projects/${projectFixture.id}`,
    );
    await expect.element(page.getByRole('heading', { name: 'Auenviertel' })).toBeVisible();
    expect(page.getByText('Import-Hinweise').query() !== null).toBe(late.isAbove);
  },
);

it('the project’s page links to all sections that crews may open', async () => {
  const path = `/projects/${projectFixture.id}`;
  renderWithServer(
    <Routes>
      <Route path="/projects/:id" element={<ProjectScreen user={crewUser} />} />
    </Routes>,
    () => projectFixture,
    path,
  );
  await expect.element(page.getByRole('heading', { name: 'Auenviertel' })).toBeVisible();
  const links = page.getByRole('link').elements();
  const linked = links.map((link) => link.getAttribute('href')?.replace(`${path}/`, ''));
  const others = ['overview', 'tools']; // the page itself, and a menu whose links the page also contains
  const everybodys = Object.entries(projectSections)
    .filter(([section, who]) => who === 'everybody' && !others.includes(section))
    .map(([section]) => section);
  expect(linked).toEqual(expect.arrayContaining(everybodys));
});
