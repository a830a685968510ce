/*
 * Lists the projects of a user, and each card opens the same category within its project. The
 * category comes from the caller or the address, and categoryPath turns it into the path below the
 * project. The search text is state of the chooser and is passed down to ProjectLinks, which
 * filters the loaded projects by name and locality.
 */
import { useState } from 'react';
import { useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { containsText } from '../../core/display/containsText.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { ObjectCard } from '../../core/ui/ObjectCard.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { useNavigationProjects } from '../../offline/hooks/useNavigationProjects.ts';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { categoryPath } from './categoryPath.ts';
import './hub.css';
import { ProjectCreateActions } from './ProjectCreateActions.tsx';

interface Props {
  readonly user: User;
  /** Defaults to the category in the address. */
  readonly category?: string;
}

/** Lets the user choose the project in which to open a category, such as cabinets, cables or planning. */
export function CategoryProjectChooser({ user, category: givenCategory }: Props) {
  const { t, tFirst } = useTexts();
  const { category: addressCategory = 'kvz' } = useParams();
  // The prop wins over the address, which AdminMenuScreen relies on because its route parameter is
  // called 'tool'.
  const category = givenCategory ?? addressCategory;
  const [search, setSearch] = useState('');
  return (
    <>
      <LocalDataBanner />
      <PageHeader
        title={tFirst([`ui339.categories.${category}`, `ui339.tools.${category}`]) ?? category}
        description={t('ui339.chooseProject')}
      />
      <ProjectCreateActions user={user} />
      <SearchField value={search} onChange={setSearch} />
      <ProjectLinks user={user} search={search} path={categoryPath(category)} />
    </>
  );
}

interface LinksProps {
  readonly user: User;
  readonly search: string;
  /**
   * Appended to '/projects/<id>/', so it is given without a leading slash.
   */
  readonly path: string;
}

function ProjectLinks({ user, search, path }: LinksProps) {
  const projects = useNavigationProjects(user);
  // Stays undefined until projects have loaded, which keeps loading apart from an empty result.
  const found = projects.data?.filter(({ name, locality }) => containsText([name, locality], search));
  // Tells two empty cases apart: with three projects and a search that matches none, isNarrowed is
  // true; with no projects at all, it is false.
  if (found?.length === 0) return <EmptyState isNarrowed={Boolean(projects.data?.length)} />;
  return (
    <>
      <div className="card-grid">
        {found?.map(({ id, name, locality }) => (
          <ObjectCard key={id} title={name ?? ''} description={locality} to={`/projects/${id}/${path}`} />
        ))}
      </div>
      <QueryState query={projects} />
    </>
  );
}
