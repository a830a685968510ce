import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { crewUser } from '../../core/contracts/userFixtures.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectFixture } from '../../objects/project/projectFixture.ts';
import { ProjectListScreen } from './ProjectListScreen.tsx';

it.each([
  [
    'no project matches the search',
    [projectFixture],
    'Keine Ergebnisse gefunden.',
    'Hier beginnt Ihr nächstes Projekt.',
  ],
  ['there are no projects', [], 'Hier beginnt Ihr nächstes Projekt.', 'Keine Ergebnisse gefunden.'],
])('explains why the project list is empty: %s', async (_, items, told, untold) => {
  renderWithServer(
    <ProjectListScreen user={crewUser} />,
    () => ({ items, total: items.length }),
    '/projects?search=Auemviertel',
  );
  await expect.element(page.getByRole('heading', { name: told })).toBeVisible();
  await expect.element(page.getByText(untold)).not.toBeInTheDocument();
});
